/*
 * Collects what a vendor needs to know about a job as name and value pairs, reading the work order
 * first and then the asset, whose id may come from that work order. A read that fails is shown as
 * an error and yields undefined, so the remaining lines are still built from what was found.
 */
import { ApiService } from '../../../core/api/ApiService'
import { inTime } from '../../../core/inTime'
import { messages } from '../../../core/messages'
import type { DataRecord } from '../../../core/types'

const fetchOne = async (area: string, resource: string, id: number | null | undefined, ...related: string[]) => {
  // Without an id nothing is requested, and the result is undefined, just as after a failed read.
  if (!id) return
  const expands = related.map((name) => ({ name }))
  return (await ApiService.fetchItem<DataRecord>(area, resource, id, { expands })).data
}

/** The work order and the asset that a vendor works on, in words. What can't be read is told, and left out. */
export async function fetchOrderedFor({ workOrderId, workOrder, assetId }: DataRecord) {
  const told = (read: ReturnType<typeof fetchOne>) =>
    inTime(read).catch((failure) => {
      messages.showErrorMessage(failure)
    })

  const found = await told(fetchOne('maintenance', 'workorders', workOrderId ?? workOrder?.workOrderId, 'Site'))
  // Has to wait for the work order: the asset id of the document goes first, but `found` may be
  // the one source of it.
  const asset = await told(fetchOne('assets', 'assets', assetId ?? found?.assetId, 'AssetType', 'Site'))
  const identifiers = [asset?.primaryAssetIdentifier, asset?.secondaryAssetIdentifier]
  const lines = [
    { name: 'Work Order', value: (found ?? workOrder)?.workOrderIdentifier },
    { name: 'Work Order Site', value: found?.site?.name },
    { name: 'Asset ID', value: identifiers.filter(Boolean).join(' ') },
    { name: 'Asset Type', value: asset?.assetType?.type },
    { name: 'Asset Site', value: asset?.site?.name },
  ]
  return lines.filter(({ value }) => value)
}
