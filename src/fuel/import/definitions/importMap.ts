import type { InjectionKey } from 'vue'
import type { SchemaProperty } from '../../../core/schema'
import type { DataRecord } from '../../../core/types'
import { formOf } from '../../../screens/form/formOf'
import { destinationName, fieldsFor } from './destinationFields'
import type { ImportDefinition } from './importDefinition'

/** Sends one column of a file to one field of the importer. */
export interface ImportMap extends DataRecord {
  /** 0 until it is stored. */
  importMapId: number
  importConfigId: number
  destinationColumn: string
  /** Names the column, where the file has names for them; else its number does. */
  sourceColumnName: string
  startPosition?: number | null
  leadingZeros: boolean
}

export const newMap = (importConfigId: number): ImportMap => ({
  importMapId: 0,
  importConfigId,
  destinationColumn: '',
  sourceColumnName: '',
  startPosition: null,
  length: '',
  defaultValue: '',
  dateFormat: '',
  dateDelimiter: '',
  autoAdd: '',
  allowNulls: false,
  allowText: false,
  leadingZeros: false,
  alternateIdentifier: '',
})

/** What people know a mapping by: its column, else the field that it fills. */
export const mapName = ({ sourceColumnName, destinationColumn }: ImportMap) =>
  sourceColumnName || destinationName(destinationColumn)

const text = { type: 'string', inputType: 'InputText', isOptional: true }

export const mapForm = () =>
  formOf(
    'import-map',
    {
      destinationColumn: {
        title: 'Destination Column Name',
        type: 'string',
        inputType: 'InputDropDown',
        valueName: 'value',
        displayValueName: 'name',
      },
      sourceColumnName: { ...text, title: 'Source Column Name' },
      startPosition: {
        title: 'Column Number',
        type: 'number',
        format: 'n',
        inputType: 'InputNumber',
        min: 1,
        isOptional: true,
      },
      defaultValue: { ...text, title: 'Default Value' },
      dateFormat: { ...text, title: 'Date Format' },
      dateDelimiter: { ...text, title: 'Date Delimiter', maxLength: 1 },
      leadingZeros: { title: 'Preserve Leading Zeros', type: 'boolean', inputType: 'InputBoolean', isOptional: true },
    },
    'importMapId',
  )

/** Only identifiers can begin with zeros that mean something. */
export const mayKeepZeros = ({ destinationColumn }: ImportMap) =>
  ['PrimaryAssetIdentifier', 'CustomAssetIdentifier'].includes(destinationColumn)

export function mapRules(
  map: ImportMap,
  { importEntity, firstRowHasHeader: hasHeader }: ImportDefinition,
): Record<string, Partial<SchemaProperty>> {
  const isDate = map.destinationColumn === 'TransactionDate'
  return {
    destinationColumn: { data: fieldsFor(importEntity) },
    sourceColumnName: { readonly: !hasHeader },
    startPosition: { readonly: hasHeader },
    dateFormat: { hidden: !isDate },
    dateDelimiter: { hidden: !isDate },
    leadingZeros: { readonly: !mayKeepZeros(map) },
  }
}

/** For the button in a mapping's row. */
export const removeMapKey: InjectionKey<(map: ImportMap) => Promise<void>> = Symbol('remove a mapping')
