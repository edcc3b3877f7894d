/*
 * Lists the importer's fields that a column of a file can fill and tells which of them suit a kind
 * of import. The kind is recognised by words in its name: "Fluid Usage with Meter Reading"
 * contains both Fluid and Meter and so gets all 28 fields, "Meter Reading" 16.
 */
import type { ImportEntity } from './importDefinition'

/** A field of the importer, to which a column of a file can be sent. */
interface DestinationField {
  name: string
  /**
   * What a mapping stores as its `destinationColumn`; `name` is for people.
   */
  value: string
  visibleOnImportEntities: ('Fluid' | 'Meter')[]
}

/**
 * Without a second argument the value is the name without its spaces: "Asset Type" becomes
 * `AssetType`. Renaming such a field therefore changes what is stored, unless the old value is
 * passed along.
 */
const both = (name: string, value = name.replaceAll(' ', '')): DestinationField => ({
  name,
  value,
  visibleOnImportEntities: ['Fluid', 'Meter'],
})
/**
 * The narrower list has to follow the spread, or that of `both` would win.
 */
const fluid = (name: string): DestinationField => ({ ...both(name), visibleOnImportEntities: ['Fluid'] })
const meter = (name: string): DestinationField => ({ ...both(name), visibleOnImportEntities: ['Meter'] })

export const destinationFields: DestinationField[] = [
  both('Asset ID', 'PrimaryAssetIdentifier'),
  both('Secondary Asset ID', 'SecondaryAssetIdentifier'),
  both('Asset Type'),
  both('Custom Asset Identifier'),
  fluid('Vendor Name'),
  fluid('Vendor Store Name'),
  both('Transaction Date'),
  fluid('Part Store Name'),
  fluid('Site Name'),
  fluid('Invoice Number'),
  both('Employee Number'),
  both('Last Name'),
  both('First Name'),
  both('Middle Name'),
  fluid('Part Manufacturer Identifier'),
  fluid('Fuel Quantity'),
  fluid('Fuel Cost Per Unit'),
  fluid('Fuel Total Cost'),
  fluid('Oil Quantity'),
  fluid('Oil Cost'),
  meter('Meter Reading Miles'),
  meter('Meter Reading Hours'),
  meter('Meter Reading Kilometers'),
  meter('Meter Reading Other'),
  fluid('Notes'),
  both('Serial Number'),
  both('Vehicle Identification Number'),
  both('License Plate'),
]

/** The fields that a file of that kind can fill; of an unknown kind, all. */
export const fieldsFor = (entity?: ImportEntity | null) =>
  destinationFields.filter(
    ({ visibleOnImportEntities }) =>
      !entity || visibleOnImportEntities.some((kind) => entity.importEntityName.includes(kind)),
  )

/**
 * Falls back to an empty text for a value that is not in the list, so callers always get a string.
 */
export const destinationName = (value: unknown) => destinationFields.find((field) => field.value === value)?.name ?? ''
