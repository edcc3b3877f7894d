import { allOf, equals } from '../../core/api/query'
import type { InputResource, LabelPart } from '../../core/schema'
import type { QueryFilter } from '../../core/types'

type Label = (string | { text: string })[]

const active = equals('disposition.status.name', 'Active')
const parts = (label: Label): LabelPart[] => label.map((part) => (typeof part === 'string' ? { field: part } : part))
const strong = 'font-weight: 700'

interface LookUp {
  from: [service: string, resource: string]
  /** The field that is the value. */
  value: string
  /** What the field shows of a choice, and a second line in the list. */
  label: Label
  further?: Label
  sort?: string[]
  expands?: string[]
  where?: QueryFilter['filters']
  amount?: number
}

/** A look-up among records of the service. */
const lookUp = ({
  from,
  value,
  label,
  further,
  sort = [],
  expands = [],
  where = [],
  amount,
}: LookUp): InputResource => ({
  service: from[0],
  resource: from[1],
  value,
  labels: {
    selected: { fields: parts(label) },
    rows: [
      { columns: parts(label).map((part) => ({ ...part, style: strong })) },
      ...(further ? [{ columns: parts(further) }] : []),
    ],
  },
  operation: {
    ...(amount && { amount }),
    filter: allOf(...where),
    orderBy: sort.map((field) => ({ field, dir: 'asc' })),
    expands: expands.map((name) => ({ name })),
  },
})

const contains = (field: string, value: string) => ({ field, operator: 'contains', value })
const anyOf = (...filters: QueryFilter['filters']): QueryFilter => ({ logic: 'or', filters })
const hierarchy = 'partType.partTypeNameHierarchy'

// Definitions and readings name some records by their key, and the rows of a file by a text.

export const assets = (value = 'assetId') =>
  lookUp({
    from: ['assets', 'assets'],
    value,
    label: ['primaryAssetIdentifier', { text: ' ' }, 'secondaryAssetIdentifier'],
    further: ['site.name'],
    sort: ['primaryAssetIdentifier', 'secondaryAssetIdentifier'],
    expands: ['Site'],
    where: [active],
  })

export const assetTypes = lookUp({ from: ['assets', 'assettypes'], value: 'type', label: ['type'], sort: ['type'] })

export const sites = (value = 'siteId') =>
  lookUp({
    from: ['sites', 'sites'],
    value,
    label: ['name', { text: ', ' }, 'organizationalUnit.organizationalUnitName'],
    sort: ['name', 'organizationalUnit.organizationalUnitName'],
    expands: ['OrganizationalUnit'],
    where: [active],
  })

export const people = (value = 'personId', where: QueryFilter['filters'] = []) =>
  lookUp({
    from: ['personnel', 'personnel'],
    value,
    label: ['lastName', { text: ', ' }, 'firstName'],
    further: ['site.name'],
    sort: ['lastName'],
    expands: ['Site'],
    where: [...where, active],
  })
export const drivers = people('personId', [equals('isDriver', true)])

export const vendors = lookUp({
  from: ['procurement', 'vendors'],
  value: 'vendorName',
  label: ['name'],
  sort: ['name'],
})

export const vendorStores = (value = 'vendorStoreId') =>
  lookUp({
    from: ['procurement', 'vendorstores'],
    value,
    label: ['name', { text: ', ' }, 'vendor.name'],
    sort: ['name'],
    expands: ['Vendor'],
    where: [active],
    amount: 100,
  })

export const storerooms = (value = 'partStoreId') =>
  lookUp({
    from: ['inventory', 'partstores'],
    value,
    label: ['name', { text: ' ' }, 'site.name'],
    sort: ['name'],
    expands: ['Site'],
  })

/** Those that keep anything. */
export const stockedStorerooms = lookUp({
  from: ['inventory', 'partinventories'],
  value: 'partStoreId',
  label: ['partStore.name', { text: ', ' }, 'partStore.site.name'],
  sort: ['partStore.name'],
  expands: ['PartStore.Site', 'Part.Measure.MeasureType'],
  where: [active],
})

const partsOf = (value: string, ...where: QueryFilter['filters']) =>
  lookUp({
    from: ['inventory', 'parts'],
    value,
    label: value === 'partId' ? ['manufacturerIdentifier', { text: ' ' }, 'description'] : [value],
    further: value === 'partId' ? undefined : ['description'],
    sort: ['manufacturerIdentifier', 'description'],
    where: [...where, active],
    amount: 100,
  })
export const oils = partsOf('partId', contains('partType.partTypeName', 'Oil'))
export const fuels = partsOf('partId', contains(hierarchy, 'Fuel'))
export const fuelsAndOils = partsOf(
  'manufacturerIdentifier',
  anyOf(contains(hierarchy, 'Fuel'), contains(hierarchy, 'Oil')),
)

/** Of the asset in the same row. */
export const metersOfAsset = lookUp({
  from: ['assets', 'meterassociations'],
  value: 'meterAssociationId',
  label: ['meter.meterName'],
  expands: ['Meter'],
  where: [{ field: 'assetId', operator: 'eq', sourceValue: 'assetId' }],
})

export const importEntities = lookUp({
  from: ['importer', 'importentities'],
  value: 'importEntityId',
  label: ['importEntityName'],
  where: [anyOf(contains('importEntityName', 'Meter'), contains('importEntityName', 'Fluid'))],
})

export const timeZones = lookUp({
  from: ['importer', 'vantreltimezones'],
  value: 'vantrelTimeZoneId',
  label: ['zoneId', { text: ' (UTC' }, 'offset', { text: ')' }],
  further: ['timeZoneAlias'],
  sort: ['offset', 'zoneId'],
})

export const assetCustomFields = lookUp({
  from: ['entities', 'customfields'],
  value: 'customFieldId',
  label: ['customFieldName'],
  sort: ['customFieldName'],
  expands: ['Entity'],
  where: [equals('entity.entityName', 'Vantrel.Asset')],
})
