import { ApiService } from '../../core/api/ApiService'
import { useState } from '../../core/stores/state'
import { useUser } from '../../core/stores/user'
import type { DataRecord, Entity, Template } from '../../core/types'
import { dispositionNamed } from '../../core/workflowSteps'

async function requestedDisposition() {
  const state = useState()
  // Right after the start it may still be on its way.
  if (!state.dispositions('WorkRequest').length) await state.fetchAllStates()
  const requested = dispositionNamed('WorkRequest', 'Requested')
  if (!requested) throw new Error('Work requests can’t be "Requested" here.')
  return requested
}

/** What the template says of a problem of this asset, which the person reports now. */
export async function newWorkRequest({ service, resource }: Entity, { templateId }: Template, assetId?: number) {
  const { data } = await ApiService.fetchEntityTemplate<DataRecord>(service, resource, templateId)
  const { dispositionId } = await requestedDisposition()
  return { ...data, assetId, dispositionId, personId: useUser().data?.personId, timeReported: new Date() }
}
