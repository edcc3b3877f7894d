/**
 * Holds the words for types of fields and for the rules on them; their exact spelling counts.
 * CustomFields has to come first, because DataTypes spreads its descriptions while the module
 * loads, and reading a const before its declaration has run throws.
 */
export const CustomFields = {
  TypeDescriptions: {
    PLAIN_TEXT: 'Plain Text',
    DATE_TIME: 'Date and/or Time',
    NUMERIC: 'Numeric',
    BOOLEAN: 'Boolean',
    DROP_DOWN: 'Drop Down Selection',
    COST_OR_RATE: 'Cost or Rate',
    MULTIPLE_SELECT: 'Multiple Selection List',
  },
} as const

/**
 * TypeDescriptions joins the seven copied texts with eight kinds of barcode, fifteen in all. A
 * text added to CustomFields turns up here as well, but not the other way round.
 */
export const DataTypes = {
  DataTypeNames: {
    BARCODE: 'VantrelSystems.Vantrel.Data.Entities.IBarcode',
    BOOLEAN: 'System.Boolean',
    COLLECTION: 'System.Collections.ICollection',
    DATETIME: 'System.DateTime',
    DECIMAL: 'System.Decimal',
    VANTREL_ENTITY: 'VantrelSystems.Vantrel.Entities.Models.IVantrelEntity',
    DOUBLE: 'System.Double',
    OBJECT: 'System.Object',
    STRING: 'System.String',
    // The service spells it with a small "s".
    TIMESPAN: 'System.Timespan',
  },
  TypeDescriptions: {
    ...CustomFields.TypeDescriptions,
    CODE_39_BARCODE: 'Code 39 Barcode',
    CODE_128_BARCODE: 'Code 128 Barcode',
    DATA_MATRIX_BARCODE: 'Data Matrix Barcode',
    ITF_BARCODE: 'Interleaved 2 of 5 Barcode',
    PDF_417_BARCODE: 'PDF 417 Barcode',
    QR_CODE: 'QR Code',
    UPCA_BARCODE: 'UPC-A Barcode',
    UPCE_BARCODE: 'UPC-E Barcode',
  },
} as const

/**
 * Single operators and groups of them stand side by side, so Object.values gives strings and
 * objects mixed. A value can't be derived from its key: DOES_NOT_EQUAL is "NotEquals", and
 * DATE_MINIMUM is "DateTimeMinimum".
 */
export const RuleOperators = {
  EQUALS: 'Equals',
  DOES_NOT_EQUAL: 'NotEquals',
  REQUIRED: 'Required',
  Number: {
    MAXIMUM: 'NumericMaximum',
    MINIMUM: 'NumericMinimum',
    MAXIMUM_DECIMAL_PLACES: 'NumericMaximumDecimalPlaces',
  },
  Date: {
    DATE_MINIMUM: 'DateTimeMinimum',
    DATE_MAXIMUM: 'DateTimeMaximum',
  },
  String: {
    STRING_MIN_LENGTH: 'StringMinimumLength',
    STRING_MAX_LENGTH: 'StringMaximumLength',
    STRING_CONTAINS: 'StringContains',
    STRING_STARTS_WITH: 'StringStartsWith',
    STRING_ENDS_WITH: 'StringEndsWith',
  },
  ALLOWED_VALUE: 'AllowedValue',
  READ_ONLY: 'ReadOnly',
  SUPPRESSED_VALUE: 'SuppressedValue',
} as const
