import { ApiService } from '../../core/api/ApiService'
import type { SaveRequest } from '../../core/contexts'
import type { CustomFieldValue, DataRecord, Entity, EntityCustomFieldValue } from '../../core/types'
import { removeNestedObjects } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import { customFieldsForApi } from './customFields'
import { placeOf } from './readRecord'

/** Creates the record, or updates it once it has a key. Resolves with the record as the service has stored it. */
export async function storeRecord(
  { view, entity }: { view: ViewDefinition; entity: Entity },
  item: DataRecord,
  { urlParameters, send }: SaveRequest = {},
) {
  if (send) return send(item)
  const { service, resource, operation } = placeOf({ view, entity })
  const query = urlParameters ? { operation, urlParameters } : operation
  const key = item[entity.primaryKey]
  const own = removeNestedObjects(item)
  const { data } = key
    ? await ApiService.updateItem<DataRecord>(service, resource, key, own, query)
    : await ApiService.createItem<DataRecord>(service, resource, { ...own, [entity.primaryKey]: 0 }, query)
  return data
}

/** Resolves with the stored list. Only records that can have a template keep custom fields. */
export async function storeCustomFields(fields: CustomFieldValue[], item: DataRecord, key: number) {
  if (!('templateId' in item)) return undefined
  const { data } = await ApiService.post<EntityCustomFieldValue[]>(
    `/entities/entitycustomfieldvalues/updatelist?templateId=${encodeURIComponent(item.templateId)}&referencedEntityId=${key}`,
    customFieldsForApi(fields, item, key),
  )
  return data
}
