import type { Records } from '../../records.ts'
import { plannedAsset } from './pmAssignments.ts'
import { createWorkWriter } from './workWriter.ts'

/** What was estimated for the last two of the year's finished orders: more than they have cost, and less. */
const estimatesOfFinished = { 'WO-999': 250, 'WO-1000': 320 }

const fillEstimates = (records: Records) => {
  const { named, estimate } = createWorkWriter(records)
  for (const [number, estimatedCost] of Object.entries(estimatesOfFinished)) {
    const { workOrderId } = named('WorkOrder', number)
    const request = records.all('WorkRequest').find((one) => one.workOrderId === workOrderId)
    if (request) estimate(request, estimatedCost, workOrderId)
  }
}

/** What there is to do about the truck whose service is planned. */
const fillTruck = (records: Records) => {
  const { named, addOrder, addRequest, addTask, estimate } = createWorkWriter(records)
  const truck = named('Asset', plannedAsset)

  // Nobody has read the meter for this service yet, and the next one still has to be tied to its interval.
  const { pmIntervalId } = named('PmInterval', 'Oil and Filters')
  const { workOrderId } = addOrder(truck, 'Internal', 'Scheduled', 21)
  const service = addRequest(truck, 'Service is due', 'In Progress', 21, { pmIntervalId, workOrderId })
  addTask(service, 'Change oil and filters', 'Oil Filter', 'Requested')
  addTask(service, 'Lubricate the chassis', 'Leaf Spring', 'Requested')
  addRequest(truck, 'Service is due', 'Requested', 20)

  // The driver has reported two things. What one of them will cost is being found out.
  estimate(addRequest(truck, 'Tire is worn', 'Requested', 20), 420)
  addRequest(truck, 'Light does not work', 'Requested', 20)
}

/** Whoever finishes an order reads the meter: the first reading after that is theirs. */
const fillReadings = ({ all }: Records) => {
  const assetOf = new Map(all('MeterAssociation').map((one) => [one.meterAssociationId, one.assetId]))
  for (const { assetId, workOrderId, dateTimeCompleted } of all('WorkOrder')) {
    const reading = all('MeterReading').find(
      (one) =>
        dateTimeCompleted &&
        !one.workOrderId &&
        assetOf.get(one.meterAssociationId) === assetId &&
        String(one.readingTime) > String(dateTimeCompleted),
    )
    if (reading) reading.workOrderId = workOrderId
  }
}

export const fillOrders = (records: Records) => {
  for (const fill of [fillEstimates, fillTruck, fillReadings]) fill(records)
}
