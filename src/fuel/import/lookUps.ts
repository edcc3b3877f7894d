/*
 * Declares where the drop-downs of the import get their choices: which records to ask for, what
 * value a choice stores, how it reads, and how the list is sorted and filtered. The forms for
 * definitions and the columns for refused rows take them from here. Look-ups without parameters
 * are built once, when the module loads, and shared; the functions build a new one at each call,
 * with the value that the caller names.
 */
import { equals } from '../../core/api/query'
import type { QueryFilter } from '../../core/types'
import { active, lookUp, sameAs } from '../lookUp'

const contains = (field: string, value: string) => ({ field, operator: 'contains', value })
/**
 * Packs alternatives into a single filter, so that they can stand in a `where` beside other
 * conditions.
 */
const anyOf = (...filters: QueryFilter['filters']): QueryFilter => ({ logic: 'or', filters })
/**
 * A path into the related part type, whose text names more than the type itself.
 */
const hierarchy = 'partType.partTypeNameHierarchy'

// Definitions and readings name some records by their key, and the rows of a file by a text.

const assetName = ['primaryAssetIdentifier', { text: ' ' }, 'secondaryAssetIdentifier']

/**
 * By default a choice stores the key; `assets('primaryAssetIdentifier')` would store the text by
 * which a file names the asset.
 */
export const assets = (value = 'assetId') =>
  lookUp({
    from: ['assets', 'assets'],
    value,
    label: assetName,
    lines: [assetName, ['site.name']],
    sort: ['primaryAssetIdentifier', 'secondaryAssetIdentifier'],
    expands: ['Site'],
    where: [active],
  })

export const assetTypes = lookUp({ from: ['assets', 'assettypes'], value: 'type', label: ['type'], sort: ['type'] })

/**
 * The label puts the site's organizational unit behind its name, which tells apart sites of the
 * same name. It comes from a related record, hence the entry in `expands`.
 */
export const sites = (value = 'siteId') =>
  lookUp({
    from: ['sites', 'sites'],
    value,
    label: ['name', { text: ', ' }, 'organizationalUnit.organizationalUnitName'],
    lines: [['name'], ['organizationalUnit.organizationalUnitName']],
    sort: ['name', 'organizationalUnit.organizationalUnitName'],
    expands: ['OrganizationalUnit'],
    where: [active],
  })

const personName = ['lastName', { text: ', ' }, 'firstName']

/**
 * Further conditions come in addition to `active`, so a caller can narrow the list but not bring
 * back inactive people.
 */
export const people = (value = 'personId', where: QueryFilter['filters'] = []) =>
  lookUp({
    from: ['personnel', 'personnel'],
    value,
    label: personName,
    lines: [personName, ['site.name']],
    sort: ['lastName'],
    expands: ['Site'],
    where: [...where, active],
  })
/**
 * Built from `people` with its usual key, so `personId` means the same whichever of the two lists
 * it was picked from.
 */
export const drivers = people('personId', [equals('isDriver', true)])

/**
 * Stores the name and not a key, for rows that know a vendor by text.
 */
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
    lines: [['name'], ['vendor.name']],
    sort: ['name'],
    expands: ['Vendor'],
    where: [active],
    amount: 100,
  })

/**
 * Asks for the storerooms themselves, while `stockedStorerooms` asks for inventory records and
 * reaches the storeroom through them. Both store a `partStoreId`.
 */
export const storerooms = lookUp({
  from: ['inventory', 'partstores'],
  value: 'partStoreId',
  label: ['name', { text: ' ' }, 'site.name'],
  lines: [['name'], ['site.name']],
  sort: ['name'],
  expands: ['Site'],
})
/** Storerooms of several sites may share a name: the file doesn't say which of them it means. */
export const storeroomNames = lookUp({
  from: ['inventory', 'partstores'],
  value: 'name',
  label: ['name'],
  sort: ['name'],
})

/** The storerooms that keep anything. */
export const stockedStorerooms = lookUp({
  from: ['inventory', 'partinventories'],
  value: 'partStoreId',
  label: ['partStore.name', { text: ', ' }, 'partStore.site.name'],
  lines: [['partStore.name'], ['partStore.site.name']],
  sort: ['partStore.name'],
  expands: ['PartStore.Site', 'Part.Measure.MeasureType'],
  where: [active],
})

/**
 * With `partId` as the value, the label shows identifier and description, since a key tells people
 * nothing. Any other value is its own label: for `manufacturerIdentifier` the label is that same
 * identifier, just as the row holds it.
 */
const partsOf = (value: string, ...where: QueryFilter['filters']) =>
  lookUp({
    from: ['inventory', 'parts'],
    value,
    label: value === 'partId' ? ['manufacturerIdentifier', { text: ' ' }, 'description'] : [value],
    lines: [['manufacturerIdentifier'], ['description']],
    sort: ['manufacturerIdentifier', 'description'],
    where: [...where, active],
    amount: 100,
  })
/**
 * Looks at the name of the part's own type, unlike the fuels below, which are found by the
 * hierarchy.
 */
export const oils = partsOf('partId', contains('partType.partTypeName', 'Oil'))
export const fuels = partsOf('partId', contains(hierarchy, 'Fuel'))
/**
 * The two alternatives have to be grouped by `anyOf`: as separate conditions they would stand on a
 * level with `active`.
 */
export const fuelsAndOils = partsOf(
  'manufacturerIdentifier',
  anyOf(contains(hierarchy, 'Fuel'), contains(hierarchy, 'Oil')),
)

/** The meters of the asset in the same row. */
export const metersOfAsset = lookUp({
  from: ['assets', 'meterassociations'],
  value: 'meterAssociationId',
  label: ['meter.meterName'],
  expands: ['Meter'],
  where: [sameAs('assetId')],
})

/**
 * Keeps to the kinds whose names hold Meter or Fluid, the same words by which `fieldsFor` picks
 * the destination fields.
 */
export const importEntities = lookUp({
  from: ['importer', 'importentities'],
  value: 'importEntityId',
  label: ['importEntityName'],
  where: [anyOf(contains('importEntityName', 'Meter'), contains('importEntityName', 'Fluid'))],
})

/**
 * The bracket is opened and closed by fixed texts around the offset, so an offset of -5 reads
 * "(UTC-5)" behind the zone.
 */
export const timeZones = lookUp({
  from: ['importer', 'vantreltimezones'],
  value: 'vantrelTimeZoneId',
  label: ['zoneId', { text: ' (UTC' }, 'offset', { text: ')' }],
  lines: [['zoneId'], [{ text: '(UTC' }, 'offset', { text: ') ' }, 'timeZoneAlias']],
  sort: ['offset', 'zoneId'],
})

/**
 * Custom fields belong to various entities; the condition on the related entity leaves those of
 * assets.
 */
export const assetCustomFields = lookUp({
  from: ['entities', 'customfields'],
  value: 'customFieldId',
  label: ['customFieldName'],
  sort: ['customFieldName'],
  expands: ['Entity'],
  where: [equals('entity.entityName', 'Vantrel.Asset')],
})
