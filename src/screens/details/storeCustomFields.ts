import { ApiService } from '../../core/api/ApiService'
import { unlessGone } from '../../core/api/isRefusal'
import type { CustomFieldValue, DataRecord, EntityCustomFieldValue } from '../../core/types'
import { customFieldsForApi } from './customFields'
import { asStored } from '../../core/api/asStored'

const area = 'entities'
const resource = 'entitycustomfieldvalues'
const keyName = 'entityCustomFieldValueId'
const query = { expands: [{ name: 'CustomField.FieldType.DataType' }] }

const isCleared = (value: unknown) => value === null || value === undefined || value === ''

/** Creates, changes or deletes one value. Resolves with what the service then has of it. */
async function storeOne({ [keyName]: id, ...sent }: DataRecord): Promise<DataRecord> {
  if (isCleared(sent.value)) {
    if (id) await unlessGone(ApiService.deleteItem(area, resource, id))
    return { [keyName]: 0, value: null }
  }
  const value = { ...sent, [keyName]: id, templateId: null }
  const { data } = id
    ? await ApiService.updateItem<DataRecord>(area, resource, id, value, query)
    : await ApiService.createItem<DataRecord>(area, resource, value, query)
  return asStored(data, value, keyName)
}

async function storeOneByOne(fields: CustomFieldValue[], item: DataRecord, key: number) {
  const stored: EntityCustomFieldValue[] = []
  for (const [index, sent] of customFieldsForApi(fields, item, key).entries()) {
    const field = fields[index]
    const answer = await storeOne(sent)
    // At once: should a later one fail, the next save must know which of them exist.
    field[keyName] = answer[keyName]
    stored.push({ ...field, ...answer })
  }
  return stored
}

/** Resolves with the stored list. Records without a template keep each value by itself. */
export async function storeCustomFields(fields: CustomFieldValue[], item: DataRecord, key: number) {
  if (!('templateId' in item)) return fields.length ? storeOneByOne(fields, item, key) : undefined
  const { data } = await ApiService.post<EntityCustomFieldValue[]>(
    `/${area}/${resource}/updatelist?templateId=${encodeURIComponent(item.templateId)}&referencedEntityId=${key}`,
    customFieldsForApi(fields, item, key),
  )
  return data
}
