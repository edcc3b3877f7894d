/*
 * Puts together a work request that isn't stored yet, from the record the template gives and what
 * is known at this moment. The steps run one after another, and if one of them fails there is no
 * request at all.
 */
import { ApiService } from '../../core/api/ApiService'
import { useUser } from '../../core/stores/user'
import type { DataRecord, Entity, Template } from '../../core/types'
import { requireDisposition } from '../../core/workflowSteps'
import { customFieldMembers, isAdded, readCustomFields } from '../../screens/details/customFields'
import { problemSchema } from './problemSchema'

/** What the template says of a problem of this asset, which the person reports now. */
export async function newWorkRequest({ service, resource }: Entity, { templateId }: Template, assetId?: number) {
  const { data } = await ApiService.fetchEntityTemplate<DataRecord>(service, resource, templateId)
  const { dispositionId } = await requireDisposition('WorkRequest', 'Requested')
  const customFields = await readCustomFields(data.customFieldContent ?? [])
  // Only these custom fields go on, both as members of the record and as its list.
  const customFieldContent = customFields.filter(isAdded(problemSchema, data.editMetadata ?? []))
  const known = { assetId, dispositionId, personId: useUser().data?.personId, timeReported: new Date() }
  // What comes later wins, so what is known now replaces what the template says of the same
  // members. An assetId that is undefined does so too.
  return { ...data, ...customFieldMembers(customFieldContent), customFieldContent, ...known }
}
