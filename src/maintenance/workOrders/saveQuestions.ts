import { ApiService } from '../../core/api/ApiService'
import { constants } from '../../core/constants'
import { inTime } from '../../core/inTime'
import { messages } from '../../core/messages'
import { useSettings } from '../../core/stores/settings'
import { hasUsedParts } from './usedParts'

const { AUTO_ASSET_OUT_OF_SERVICE, AssetOOSTypes } = constants.Maintenance

const dropped = ['Not Approved', 'Not Needed']

async function isOutOfService(assetId: number) {
  const query = { expands: [{ name: 'Disposition.Status' }] }
  try {
    const { data } = await inTime(
      ApiService.fetchItem<{ disposition?: { dispositionName: string } | null }>('assets', 'assets', assetId, query),
    )
    return data.disposition?.dispositionName === 'Out of Service'
  } catch (failure) {
    // The person is asked then, and knows whether it is.
    console.error('Unable to read whether the asset is in service', failure)
    return false
  }
}

/** Whether a new work order takes its asset out of service. Only some fleets leave that to the person. */
export async function askOutOfService(assetId?: number | null) {
  const isAsked = useSettings().setting(AUTO_ASSET_OUT_OF_SERVICE)?.value === AssetOOSTypes.PROMPT
  if (!isAsked || !assetId || (await isOutOfService(assetId))) return false
  return messages.showConfirm('Take this Asset out of service?', 'Confirmation', 'info', {
    confirmButtonText: 'Yes',
    cancelButtonText: 'No',
  })
}

/** Resolves to whether the save goes on. Work that is dropped gives back its parts. */
export async function confirmDroppedParts(workOrderId: number, isInternal: boolean, dispositionName = '') {
  if (!dropped.includes(dispositionName) || !(await inTime(hasUsedParts(workOrderId, isInternal)))) return true
  const effect = isInternal ? 'will return all used Parts to inventory' : 'will ignore all Part costs'
  return messages.showConfirm(
    `Setting a Work Order to Closed/Not Needed or Closed/Not Approved ${effect}. Any Labor performed will still be counted. Do you want to proceed?`,
    'Confirmation',
    'info',
    { confirmButtonText: 'Confirm', cancelButtonText: 'Cancel' },
  )
}
