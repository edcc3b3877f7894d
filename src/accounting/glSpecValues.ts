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

interface Owner {
  fetchUnit: (record: DataRecord) => Promise<{ organizationalUnitId: number }>
  /** Describes its rows, if they are not where those of most kinds are. */
  schema?: string
  placeholder?: string
}

/** The kinds of record that have GL values. */
const owners: Record<string, Owner> = {
  Asset: { fetchUnit: unitOfSite },
  Person: { fetchUnit: unitOfSite },
  PartInventory: { fetchUnit: unitOfStoreroom },
  VendorStoreSite: { fetchUnit: unitOfSite, schema: 'vendor-store-site-gl-spec', placeholder: 'Default Value' },
}
const kindOf = (entityName: string) => entityName.replace('Vantrel.', '')

export async function fetchGlSpecs(entityName: string, record: DataRecord) {
  const owner = owners[kindOf(entityName)]
  if (!owner) throw new Error(`${entityName} has no GL values.`)
  const { organizationalUnitId } = await owner.fetchUnit(record)
  const filter = allOf(equals('organizationalUnitId', organizationalUnitId))
  return (await ApiService.fetchItemList<GlSpec[]>('accounting', 'glspecs', { filter })).data
}

/** The rows of one record: each kind has a resource of its own, whose names follow from that of the kind. */
export function storedGlValues(entityName: string, record: DataRecord) {
  const kind = kindOf(entityName)
  const recordKey = `${camelCase(kind)}Id`
  const rowKey = `${camelCase(kind)}GlSpecValueId`
  /** Most resources want the names of their keys in capitals; one with a schema takes them as it sends them. */
  const sentKeys = owners[kind].schema
    ? { recordKey, rowKey }
    : { recordKey: `${kind}Id`, rowKey: `${kind}GlSpecValueId` }

  async function findPlace(): Promise<[service: string, resource: string]> {
    const { schema } = owners[kind]
    if (!schema) return ['accounting', `${kind}GlSpecValues`]
    const { service = '', resource = '' } = (await ApiService.fetchSchema(schema)).data
    return [service, resource]
  }

  async function fetch() {
    const { data } = await ApiService.fetchItemList<GlSpecValue[]>(...(await findPlace()), {
      expands: [{ name: 'GlSpecAllowedValue' }],
      filter: allOf(equals(recordKey, record[recordKey])),
    })
    return (spec: GlSpec) => data.find(({ glSpecAllowedValue }) => glSpecAllowedValue.glSpecId === spec.glSpecId)
  }

  /** Sends what leads from the row that there is, if any, to what has been chosen. */
  async function store(row: GlSpecValue | undefined, glSpecAllowedValueId: number | null) {
    const key = row?.[rowKey] ?? 0
    const place = await findPlace()
    const body = { glSpecAllowedValueId, [sentKeys.recordKey]: record[recordKey], [sentKeys.rowKey]: key }
    if (!glSpecAllowedValueId) {
      if (row) await ApiService.deleteItem(...place, key)
    } else if (!row) {
      await ApiService.createItem(...place, body)
    } else if (row.glSpecAllowedValueId !== glSpecAllowedValueId) {
      await ApiService.updateItem(...place, key, body)
    }
  }

  return { fetch, store }
}

/** The field of a GL spec in the form. */
export const fieldOf = ({ glSpecName }: GlSpec) => camelCase(glSpecName)

/** What has been chosen for each, by its field. */
export const choicesIn = (specs: GlSpec[], valueOf: (spec: GlSpec) => GlSpecValue | undefined): DataRecord =>
  Object.fromEntries(specs.map((spec) => [fieldOf(spec), valueOf(spec)?.glSpecAllowedValueId ?? null]))

function choiceOf({ glSpecId, glSpecName }: GlSpec, placeholder = 'GL Spec Value'): SchemaProperty {
  const fields = [{ field: 'glSpecValue' }, { text: ' ' }, { field: 'glSpecValueName' }]
  return {
    title: glSpecName,
    detailVisible: true,
    placeholder,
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

export const glSpecSchema = (entityName: string, specs: GlSpec[]): Schema => ({
  name: 'gl-spec-values',
  properties: Object.fromEntries(
    specs.map((spec) => [fieldOf(spec), choiceOf(spec, owners[kindOf(entityName)].placeholder)]),
  ),
})
