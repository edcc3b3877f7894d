/*
 * Lets a work request be turned into a work order that is under way from the start. The composable
 * hands two steps to the shared conversion: the first has the service make the order, the second
 * gives it the disposition for work in progress. The component that uses it gets back whether to
 * offer this, and the function that does it.
 */
import { computed } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { NamedFailure } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import { announce } from '../../core/useEntityActions'
import { dispositionNamed } from '../../core/workflowSteps'
import { useConversion } from '../../screens/creation/useConversion'
import { maintenanceConversionService } from './maintenanceConversionService'

/**
 * This is both the name by which the disposition is looked up and a part of the message when that
 * fails.
 */
const STARTED = 'In Progress'

/**
 * By now the order exists, so a failure here must not read as if none had been made. That is why
 * whatever goes wrong is wrapped in a message of its own.
 */
async function start({ workOrderId }: DataRecord) {
  try {
    const started = dispositionNamed('WorkOrder', STARTED)
    if (!started) throw new Error('Its dispositions are not known.')
    // The update sends the whole record, so the order is read first and only its disposition
    // replaced.
    const { data } = await ApiService.fetchItem<DataRecord>('maintenance', 'workorders', workOrderId)
    const { dispositionId } = started
    await ApiService.updateItem('maintenance', 'workorders', workOrderId, { ...data, dispositionId })
    announce('Vantrel.WorkOrder', 'update', workOrderId)
  } catch (failure) {
    throw new NamedFailure(`The new work order is not "${STARTED}" yet:`, failure)
  }
}

/** The two ways from a work request to a work order of its own, on which work begins at once. */
export function useWorkOrderFromWorkRequest(item: () => DataRecord, setActive: (isActive: boolean) => void) {
  const { isPossible, convert } = useConversion({
    item,
    from: 'workrequests',
    into: 'workorders',
    card: 'work-order-details',
    changesItem: true,
    setActive,
  })
  // A request without an id is not offered a conversion, nor is one whose workOrderId is
  // undefined: only null says that there is no order yet.
  const isOffered = computed(() => isPossible.value && Boolean(item().workRequestId) && item().workOrderId === null)

  const createWorkOrder = (workOrderTypeId?: number, vendorStoreId?: number) =>
    convert(async () => {
      const { createWorkOrderFromWorkRequest } = maintenanceConversionService
      const { data } = await createWorkOrderFromWorkRequest(item().workRequestId, workOrderTypeId, vendorStoreId)
      return data
    }, start)

  return { isOffered, createWorkOrder }
}
