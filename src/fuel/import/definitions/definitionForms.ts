/*
 * Describes the forms for a definition and for its defaults, the rule that ties two of the
 * defaults to a third, and the table that lists definitions. Small helpers build the fields by
 * kind of input, and the choices draw on the look-ups of the import. `createDefinitionEditor`
 * calls both form functions and gives each result to a stored form, which takes the record's key
 * from the form's schema.
 */
import { constants } from '../../../core/constants'
import type { InputResource, Schema, SchemaProperty } from '../../../core/schema'
import type { DataRecord } from '../../../core/types'
import { formOf, type KnownField } from '../../../screens/form/formOf'
import {
  assetCustomFields,
  importEntities,
  oils,
  people,
  sites,
  stockedStorerooms,
  timeZones,
  vendorStores,
} from '../lookUps'

/**
 * `more` is spread last, so it can add to the settings or replace any of them, as Extension does
 * to become read-only and optional.
 */
const text = (title: string, maxLength: number, more: Partial<KnownField> = {}): KnownField => ({
  title,
  type: 'string',
  inputType: 'InputText',
  maxLength,
  ...more,
})
const yesNo = (title: string): KnownField => ({ title, type: 'boolean', inputType: 'InputBoolean', isOptional: true })
/**
 * The stored value is a number, the key of the chosen record; `resource` says where the choices
 * come from.
 */
const choice = (title: string, resource: InputResource, more: Partial<KnownField> = {}): KnownField => ({
  title,
  type: 'number',
  format: 'n',
  inputType: 'InputDropDown',
  resource,
  ...more,
})
const isOptional = true

/**
 * A function, so that each editor gets a form of its own. The key named at the end has to match
 * the record's: `createStoredForm` tells by its value whether to create (0) or to update (7, say).
 */
export const definitionForm = () =>
  formOf(
    'import-definition',
    {
      importName: text('Name', 50),
      importEntityId: choice('Import Type', importEntities),
      isDelimited: yesNo('Delimited?'),
      delimiter: text('Delimiter', 1),
      textQualifier: text('Qualifier', 1),
      fileExtension: text('Extension', 10, { readonly: true, isOptional }),
      firstRowHasHeader: yesNo('Has Header Row?'),
      vantrelTimeZoneId: choice('Time Zone', timeZones, { isOptional }),
    },
    'importConfigId',
  )

/**
 * The values that are stored for the three buttons below; the labels are for people only.
 */
const { REJECT, ACCEPT, MARK_AS_SUSPECT } = constants.Importer.DuplicateHandlingMethodConstants

/**
 * Storeroom and vendor store both start as optional, and `defaultsRules` then requires one of the
 * two. With `defaultToInHouse` true it is the storeroom; with false, null or no value at all it is
 * the vendor store. As one flag decides both, they can't be required together.
 */
export const defaultsForm = () =>
  formOf(
    'import-defaults',
    {
      defaultToInHouse: yesNo('Default to In House?'),
      defaultSiteId: choice('Default Site', sites()),
      defaultPersonId: choice('Default Person', people()),
      defaultVendorStoreId: choice('Default Vendor Store', vendorStores(), { isOptional }),
      // Known by their storerooms, of which there may be several records.
      defaultPartStoreId: choice('Default Part Storeroom', stockedStorerooms, {
        isOptional,
        alternateValueFetch: true,
      }),
      defaultOilPartId: choice('Default Oil Manufacturer Identifier', oils, { isOptional }),
      customAssetIdentifierCustomFieldId: choice('Custom Asset Identifier', assetCustomFields, { isOptional }),
      duplicateHandlingMethod: {
        title: 'Duplicate Handling Method',
        inputType: 'InputButtonGroup',
        data: [
          { label: 'Reject', value: REJECT },
          { label: 'Accept', value: ACCEPT },
          { label: 'Mark As Suspect', value: MARK_AS_SUSPECT },
        ],
        isOptional,
      },
    },
    'fluidUsageImportConfigId',
  )

/** Where the fuel came from decides what must be known of it. */
export const defaultsRules = ({ defaultToInHouse }: DataRecord): Record<string, Partial<SchemaProperty>> => ({
  defaultPartStoreId: { required: Boolean(defaultToInHouse) },
  defaultVendorStoreId: { required: !defaultToInHouse },
})

/**
 * Text is the default type, so just the yes-or-no columns name theirs. A key with a dot, such as
 * `importEntity.importEntityName`, reaches into the related record.
 */
const column = (title: string, type = 'string'): SchemaProperty => ({ title, type, listVisible: true })

/** What the list of all definitions shows. */
export const definitionTable: Schema = {
  name: 'import-definitions',
  title: 'Import Definitions',
  service: 'importer',
  resource: 'importconfigs',
  entityId: 'importConfigId',
  properties: {
    importName: column('Name'),
    'importEntity.importEntityName': column('Import Type'),
    isDelimited: column('Delimited?', 'boolean'),
    delimiter: column('Delimiter'),
    textQualifier: column('Qualifier'),
    fileExtension: column('Extension'),
    firstRowHasHeader: column('Has Header Row?', 'boolean'),
  },
}
