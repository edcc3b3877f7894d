import type { Call } from '../../call.ts'
import { Refusal } from '../../http.ts'
import { orderOf, stateOf } from './workCosts.ts'

/** What a task has cost stands in the books while its work order is closed. */
export const isBooked = (taskId: unknown, { fleet: { records } }: Call) =>
  stateOf(records, orderOf(records, taskId)).status === 'Closed'

export const requireOpenOrder = (taskId: unknown, call: Call) => {
  if (isBooked(taskId, call)) throw new Refusal(400, 'The work order is closed.')
}
