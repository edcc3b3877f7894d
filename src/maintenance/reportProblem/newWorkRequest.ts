import { ApiService } from '../../core/api/ApiService'
import { useUser } from '../../core/stores/user'
import type { DataRecord, Entity, Template } from '../../core/types'
import { requireDisposition } from '../../core/workflowSteps'

/** What the template says of a problem of this asset, which the person reports now. */
export async function newWorkRequest({ service, resource }: Entity, { templateId }: Template, assetId?: number) {
  const { data } = await ApiService.fetchEntityTemplate<DataRecord>(service, resource, templateId)
  const { dispositionId } = await requireDisposition('WorkRequest', 'Requested')
  return { ...data, assetId, dispositionId, personId: useUser().data?.personId, timeReported: new Date() }
}
