/*
 * Reads three on/off settings for the site of a task's asset, all at once, and gives them as
 * booleans. If one request fails, the whole call rejects.
 */
import { ApiService } from '../../core/api/ApiService'
import { constants } from '../../core/constants'
import type { DataRecord, Setting } from '../../core/types'

const { WARRANTY_CLAIM_DISPLAY_WARRANTY_ALERTS, WORK_ACCOMPLISHED_CODE_REQUIRED, FAILURE_CODE_REQUIRED } =
  constants.Maintenance

/** What the site of a task's asset has decided about its tasks. */
export async function fetchTaskSettings({ workRequest }: DataRecord) {
  const isOn = async (key: string, otherwise: boolean) => {
    const { data } = await ApiService.getApplicableSetting<Setting | undefined>(key, workRequest.asset?.siteId)
    // No value gives the fallback; otherwise 'True' counts as true and any other text as false,
    // whatever the fallback.
    return data?.value == null ? otherwise : data.value.toLowerCase() === 'true'
  }
  const [showsWarranties, needsWorkAccomplished, needsFailureCode] = await Promise.all([
    isOn(WARRANTY_CLAIM_DISPLAY_WARRANTY_ALERTS, true),
    isOn(WORK_ACCOMPLISHED_CODE_REQUIRED, false),
    isOn(FAILURE_CODE_REQUIRED, false),
  ])
  return { showsWarranties, needsWorkAccomplished, needsFailureCode }
}
