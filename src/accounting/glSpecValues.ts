import { ApiService } from '../core/api/ApiService'
import { allOf, equals } from '../core/api/query'
import type { Schema, SchemaProperty } from '../core/schema'
import { camelCase } from '../core/text'
import type { DataRecord } from '../core/types'

/** One of the ways in which an organizational unit sorts its costs. */
export interface GlSpec {
  glSpecId: number
  glSpecName: string
}

/** The value that a record has for one GL spec. Without such a row it has none. */
interface GlSpecValue extends DataRecord {
  glSpecAllowedValueId: number
  glSpecAllowedValue: { glSpecId: number }
}

const unitOfSite = async ({ siteId }: DataRecord) => {
  const { data } = await ApiService.fetchItem('sites', 'sites', siteId, { expands: [{ name: 'OrganizationalUnit' }] })
  return data.organizationalUnit
}

const unitOfStoreroom = async ({ partStoreId }: DataRecord) => {
  const { data } = await ApiService.fetchItem('inventory', 'partstores', partStoreId, {
    expands: [{ name: 'Site', expands: [{ name: 'OrganizationalUnit' }] }],
  })
  return data.site.organizationalUnit
}

/** The kinds of record that have GL values, each with the way to its organizational unit. */
const units: Record<string, (record: DataRecord) => Promise<{ organizationalUnitId: number }>> = {
  Asset: unitOfSite,
  Person: unitOfSite,
  PartInventory: unitOfStoreroom,
}

export async function fetchGlSpecs(entityName: string, record: DataRecord) {
  const fetchUnit = units[entityName.replace('Vantrel.', '')]
  if (!fetchUnit) throw new Error(`${entityName} has no GL values.`)
  const { organizationalUnitId } = await fetchUnit(record)
  const filter = allOf(equals('organizationalUnitId', organizationalUnitId))
  return (await ApiService.fetchItemList<GlSpec[]>('accounting', 'glspecs', { filter })).data
}

/** The rows of one record: each kind has a resource of its own, whose names follow from that of the kind. */
export function storedGlValues(entityName: string, record: DataRecord) {
  const kind = entityName.replace('Vantrel.', '')
  const resource = `${kind}GlSpecValues`
  const recordKey = `${camelCase(kind)}Id`
  const rowKey = `${camelCase(kind)}GlSpecValueId`

  async function fetch() {
    const { data } = await ApiService.fetchItemList<GlSpecValue[]>('accounting', resource, {
      expands: [{ name: 'GlSpecAllowedValue' }],
      filter: allOf(equals(recordKey, record[recordKey])),
    })
    return (spec: GlSpec) => data.find(({ glSpecAllowedValue }) => glSpecAllowedValue.glSpecId === spec.glSpecId)
  }

  /** Sends what leads from the row that there is, if any, to what has been chosen. */
  async function store(row: GlSpecValue | undefined, glSpecAllowedValueId: number | null) {
    const key = row?.[rowKey] ?? 0
    const body = { glSpecAllowedValueId, [`${kind}Id`]: record[recordKey], [`${kind}GlSpecValueId`]: key }
    if (!glSpecAllowedValueId) {
      if (row) await ApiService.deleteItem('accounting', resource, key)
    } else if (!row) {
      await ApiService.createItem('accounting', resource, body)
    } else if (row.glSpecAllowedValueId !== glSpecAllowedValueId) {
      await ApiService.updateItem('accounting', resource, key, body)
    }
  }

  return { fetch, store }
}

/** The field of a GL spec in the form. */
export const fieldOf = ({ glSpecName }: GlSpec) => camelCase(glSpecName)

/** What has been chosen for each, by its field. */
export const choicesIn = (specs: GlSpec[], valueOf: (spec: GlSpec) => GlSpecValue | undefined): DataRecord =>
  Object.fromEntries(specs.map((spec) => [fieldOf(spec), valueOf(spec)?.glSpecAllowedValueId ?? null]))

function choiceOf({ glSpecId, glSpecName }: GlSpec): SchemaProperty {
  const fields = [{ field: 'glSpecValue' }, { text: ' ' }, { field: 'glSpecValueName' }]
  return {
    title: glSpecName,
    detailVisible: true,
    placeholder: 'GL Spec Value',
    type: 'integer',
    format: 'int32',
    inputType: 'InputDropDown',
    resource: {
      service: 'accounting',
      resource: 'GlSpecAllowedValues',
      value: 'glSpecAllowedValueId',
      operation: { expands: [{ name: 'GlSpec' }], filter: allOf(equals('glSpecId', glSpecId)) },
      labels: {
        selected: { fields },
        rows: [{ columns: fields.map((field) => ({ ...field, style: 'font-size:1.1em;' })) }],
      },
    },
  }
}

export const glSpecSchema = (specs: GlSpec[]): Schema => ({
  name: 'gl-spec-values',
  properties: Object.fromEntries(specs.map((spec) => [fieldOf(spec), choiceOf(spec)])),
})
