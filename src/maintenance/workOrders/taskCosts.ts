import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { type Amount, totalOf } from './amounts'

/** A part from stock that was used on a task. */
export interface PartUsage {
  quantity: number
  unitCost: number
  totalTaxes?: Amount
  totalFees?: Amount
  totalOtherCosts?: Amount
  /** What the parts came to once the work order was closed. */
  totalCost?: Amount
  part?: { manufacturerIdentifier?: string; description?: string } | null
}

/** A stretch of a technician's work on a task. */
export interface Labor {
  employeeNumber?: string | null
  firstName?: string
  lastName?: string
  startTime: string
  endTime?: string | null
  rate: number
  total: number
  taxCost?: Amount
  feeCost?: Amount
  otherCost?: Amount
}

/** The parts that a task has used, without those that went back into stock. */
export async function fetchPartUsages(taskId: number) {
  const { data } = await ApiService.fetchItemList<PartUsage[]>('maintenance', 'taskpartusages', {
    filter: allOf(equals('taskId', taskId), {
      field: 'disposition.dispositionName',
      operator: 'neq',
      value: 'Removed',
    }),
    expands: [{ name: 'Part' }],
  })
  return data
}

/** The work on a task, the latest first. */
export async function fetchLabor(taskId: number) {
  const { data } = await ApiService.fetchItemList<Labor[]>('analytics', 'laborwithcost', {
    filter: allOf(equals('taskId', taskId)),
    orderBy: [{ field: 'startTime', dir: 'desc' }],
  })
  return data
}

export const partExtras = ({ totalTaxes, totalFees, totalOtherCosts }: PartUsage) =>
  totalOf(totalTaxes, totalFees, totalOtherCosts)

export const laborExtras = ({ taxCost, feeCost, otherCost }: Labor) => totalOf(taxCost, feeCost, otherCost)
