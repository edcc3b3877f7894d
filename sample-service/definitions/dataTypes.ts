/*
 * Numbers the data types and the rule operators, and says which operators go with which type. Ids
 * come from positions in the lists, and the mappings are built from the same numbered rows, so
 * they follow when a list changes. Fields find their type by its description, as several
 * descriptions share one type name.
 */
import type { Field } from './kind.ts'

const barcode = 'VantrelSystems.Vantrel.Data.Entities.IBarcode'
const names = [
  ['System.String', 'Plain Text'],
  ['System.DateTime', 'Date and/or Time'],
  ['System.Double', 'Numeric'],
  ['System.Boolean', 'Boolean'],
  ['System.Decimal', 'Cost or Rate'],
  ['System.Object', 'Drop Down Selection'],
  ['System.Collections.ICollection', 'Multiple Selection List'],
  ['System.Collections.ICollection', 'Collection'],
  ['System.Timespan', 'Duration'],
  ['VantrelSystems.Vantrel.Entities.Models.IVantrelEntity', 'Record'],
  [barcode, 'Code 39 Barcode'],
  [barcode, 'Code 128 Barcode'],
  [barcode, 'Data Matrix Barcode'],
  [barcode, 'Interleaved 2 of 5 Barcode'],
  [barcode, 'PDF 417 Barcode'],
  [barcode, 'QR Code'],
  [barcode, 'UPC-A Barcode'],
  [barcode, 'UPC-E Barcode'],
]

/**
 * Ids follow the order of the list: Plain Text is 1 and Cost or Rate is 5. A type put in anywhere
 * but at the end shifts the ids of those after it.
 */
export const dataTypes = names.map(([dataTypeName, typeDescription], index) => ({
  dataTypeId: index + 1,
  dataTypeName,
  typeDescription,
}))

/** What people can choose for a field that they add: not what only the service's own fields hold. */
export const customTypes = dataTypes.filter(
  ({ typeDescription }) => !['Collection', 'Duration', 'Record'].includes(typeDescription),
)

/** Whether the property of a record is a list of others. */
export const isCollection = ({ fieldType }: { fieldType?: { dataType?: { typeDescription?: string } } }) =>
  fieldType?.dataType?.typeDescription === 'Collection'

/**
 * Goes by the type name, as "QR Code" has no "Barcode" in its description.
 */
export const isBarcode = (description: string) =>
  dataTypes.some((type) => type.typeDescription === description && type.dataTypeName === barcode)

const descriptions = { string: 'Plain Text', number: 'Numeric', boolean: 'Boolean', date: 'Date and/or Time' }

export const dataTypeOf = ({ type, input }: Pick<Field, 'type' | 'input'>) => {
  // Money is a number too, so only its control tells it apart. Look-ups hold numeric ids and count
  // as Numeric.
  const description = input === 'InputCurrency' ? 'Cost or Rate' : descriptions[type]
  return dataTypes.find((one) => one.typeDescription === description) ?? dataTypes[0]
}

const anyType = ['Equals', 'NotEquals', 'Required', 'AllowedValue', 'ReadOnly', 'SuppressedValue']
const numeric = ['NumericMaximum', 'NumericMinimum', 'NumericMaximumDecimalPlaces']
const special: Record<string, string[]> = {
  'System.Double': numeric,
  'System.Decimal': numeric,
  'System.DateTime': ['DateTimeMinimum', 'DateTimeMaximum'],
  'System.String': [
    'StringMinimumLength',
    'StringMaximumLength',
    'StringContains',
    'StringStartsWith',
    'StringEndsWith',
  ],
}

/**
 * The set drops the second copy of the numeric operators, which doubles and decimals share. The
 * general ones get 1 to 6, NumericMaximum gets 7 and StringEndsWith 16.
 */
export const ruleOperators = [...new Set([...anyType, ...Object.values(special).flat()])].map((name, index) => ({
  ruleOperatorId: index + 1,
  name,
}))

/** Which rules can be set on fields of which type. */
export const ruleOperatorMappings = dataTypes.flatMap(({ dataTypeId, dataTypeName }) =>
  ruleOperators
    .filter(({ name }) => anyType.includes(name) || special[dataTypeName]?.includes(name))
    .map(({ ruleOperatorId }) => ({ dataTypeId, ruleOperatorId })),
)
