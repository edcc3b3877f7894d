import { ApiService } from '../../../core/api/ApiService'
import { allOf, equals } from '../../../core/api/query'
import { isGroup } from '../../../core/api/recordFilter'
import type { InputResource, SchemaProperty } from '../../../core/schema'
import { camelCase, pascalCase } from '../../../core/text'
import type { DataRecord, QueryFilter } from '../../../core/types'
import { codeResource } from '../../../inputs/codeResource'

/** Where these controls find their records, whatever the definition of a field says of it. */
const sources: Record<string, { service: string; resource: string }> = {
  InputComplaints: { service: 'maintenance', resource: 'complaints' },
  InputLocation: { service: 'locations', resource: 'regions' },
  InputPersonnel: { service: 'personnel', resource: 'personnel' },
  InputPriority: { service: 'maintenance', resource: 'priorities' },
}

const annualDueTypes = {
  service: 'maintenance',
  resource: 'annualduetypes',
  value: 'annualDueTypeId',
  text: 'annualDueTypeName',
}

const codeLevels = ['System', 'Assembly', 'Component'] as const

/** How a query chooses a record by its id. None where a text must do, as for parts, which forms offer to a task alone. */
export function recordSource(name: string, property: SchemaProperty): SchemaProperty | undefined {
  const { inputType = '', resource } = property
  if (['InputState', 'InputStatusOnly'].includes(inputType)) return property

  // A query may name any level of a maintenance code without the ones above.
  const level = codeLevels.find((one) => name.toLowerCase().endsWith(`${one}CodeId`.toLowerCase()))
  if (level && inputType.startsWith('InputNineDigit')) {
    return { ...property, inputType: 'InputDropDown', resource: codeResource(level) }
  }
  // Forms explain each of these at length.
  if (inputType === 'InputAnnualDueType') return { ...property, inputType: 'InputDropDown', resource: annualDueTypes }
  if (sources[inputType]) return { ...property, resource: { ...sources[inputType], ...resource } }
  return inputType && resource?.service ? property : undefined
}

/** Forms narrow some choices down by what else the record holds. A query has no record, so that all are open to it. */
const forAnyRecord = (filter: QueryFilter): QueryFilter => ({
  ...filter,
  filters: filter.filters.flatMap((entry) => {
    if (isGroup(entry)) return [forAnyRecord(entry)]
    return entry.sourceValue ? [] : [entry]
  }),
})

export function sourceForAnyRecord(resource?: InputResource) {
  const { operation } = resource ?? {}
  if (!operation?.filter?.filters) return resource
  return { ...resource, operation: { ...operation, filter: forAnyRecord(operation.filter) } }
}

/** The values that the fleet has laid down for a custom field. Its own control would choose several as one. */
export const customValues = (customFieldId?: number): InputResource => ({
  service: 'entities',
  resource: 'availablecustomfieldvalues',
  value: 'availableCustomFieldValueId',
  text: 'value',
  operation: {
    filter: allOf(equals('customFieldId', customFieldId)),
    orderBy: [{ field: 'ordinal', dir: 'asc' }],
  },
})

/** What the field "asset.site.name" shows when the site of that id is behind it. */
export async function fetchDisplayText(resource: InputResource | undefined, field: string, id: unknown) {
  const record = await fetchRecord(resource, id)
  const text = record?.[field.split('.').at(-1) ?? '']
  if (text === undefined || text === null)
    throw new Error('This record has no name to search for. Please choose another.')
  return text
}

async function fetchRecord({ service = '', resource = '', value = '' }: InputResource = {}, id: unknown) {
  const path = resource.replace('/list', '')
  if (service.toLowerCase() !== 'maintenance' || !path.includes('configs')) {
    return (await ApiService.fetchItem<DataRecord>(service, path, String(id))).data
  }
  // A configuration has no name of its own: that of the record that it is for is shown.
  const relation = pascalCase(value.replace('Id', ''))
  const query = { filter: allOf(equals(value, id)), expands: [{ name: relation }] }
  const { data } = await ApiService.fetchItemList<DataRecord[]>(service, path, query)
  return data[0]?.[camelCase(relation)]
}
