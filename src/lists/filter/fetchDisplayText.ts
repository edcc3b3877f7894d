/*
 * Finds the text that a field shows for a chosen record id: it reads the record, then takes the
 * member named by the last part of the field's path. Records are fetched by id, except maintenance
 * configs, where a list query brings along the related record that holds the text.
 */
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import type { InputResource } from '../../core/schema'
import { camelCase, pascalCase } from '../../core/text'
import type { DataRecord } from '../../core/types'

/** What the field "asset.site.name" shows when the site of that id is behind it. */
export async function fetchDisplayText(resource: InputResource | undefined, field: string, id: unknown) {
  const record = await fetchRecord(resource, id)
  const text = record?.[field.split('.').at(-1) ?? '']
  // An empty text or 0 passes; a missing record, a missing member or null throws.
  if (text === undefined || text === null)
    throw new Error('This record has no name to search for. Please choose another.')
  return text
}

async function fetchRecord({ service = '', resource = '', value = '' }: InputResource = {}, id: unknown) {
  const path = resource.replace('/list', '')
  if (service.toLowerCase() !== 'maintenance' || !path.includes('configs')) {
    return (await ApiService.fetchItem<DataRecord>(service, path, String(id))).data
  }
  // What a configuration is for has the name.
  const relation = pascalCase(value.replace('Id', ''))
  const query = { filter: allOf(equals(value, id)), expands: [{ name: relation }] }
  const { data } = await ApiService.fetchItemList<DataRecord[]>(service, path, query)
  return data[0]?.[camelCase(relation)]
}
