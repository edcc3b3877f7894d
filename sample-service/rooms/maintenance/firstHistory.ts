import type { Records } from '../../records.ts'
import { fitPart } from '../inventory/partUsage.ts'
import { createWorkWriter } from './workWriter.ts'

/** What was reported, what was done about it on which component, and how many days ago. */
const repairs: [complaint: string, repair: string, component: string, days: number][] = [
  ['Leaks oil', 'Replace the gasket', 'Oil Pan Gasket', 330],
  ['Service is due', 'Change oil and filters', 'Oil Filter', 280],
  ['Does not start', 'Replace the battery', 'Battery', 210],
  ['Leaks oil', 'Replace the gasket', 'Oil Pan Gasket', 150],
]

/** One excavator has been in the workshop often, for more than one of its systems. */
export const fillHistory = (records: Records) => {
  const { named, addOrder, addRequest, addTask } = createWorkWriter(records)
  const excavator = named('Asset', '3103')
  for (const [complaint, repair, component, days] of repairs) {
    const { workOrderId } = addOrder(excavator, 'Internal', 'Completed', days)
    const request = addRequest(excavator, complaint, 'Completed', days, { workOrderId })
    fitPart(addTask(request, repair, component, 'Completed'), records)
  }
}
