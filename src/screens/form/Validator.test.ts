/*
 * Exercises the validator from single rules up to a whole form. The first tables feed one rule at
 * a time to validateRules, the next gives required values of several data types to validateField,
 * and the rest run validateForm and createValidationRule. The helpers at the top build just enough
 * metadata for an entry to be accepted, so each case states only what differs.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it } from 'vitest'
import { DataTypes } from '../../core/constants/dataTypes'
import type { EditMetadataEntry, Schema } from '../../core/schema'
import { useRuleOperators } from '../../core/stores/ruleOperators'
import type { DataValue } from '../../core/types'
import { loadBarcodeRenderer } from '../../widgets/barcode/drawBarcode'
import { Validator } from './Validator'

// The validator looks up data types and operators in Pinia stores, which need an active Pinia
// outside a component. A new one for each test keeps operators set in one from reaching the next.
beforeEach(() => setActivePinia(createPinia()))

const typed = (dataTypeName: string) => ({
  dataTypeId: 1,
  dataType: { dataTypeId: 1, dataTypeName, typeDescription: '' },
})
const entryOf = (fieldName: string, more: Partial<EditMetadataEntry> = {}): EditMetadataEntry => ({
  fieldName,
  visible: true,
  fieldType: typed('System.String'),
  ...more,
})

/**
 * Several fields checked below, such as AmountPaid, are absent here on purpose of the case: the
 * validator then has no property to go by and judges by data type alone.
 */
const schema: Schema = {
  name: 'task',
  entityId: 'taskId',
  properties: {
    taskId: { detailVisible: true },
    description: { detailVisible: true },
    siteIds: { inputType: 'InputDropDown', multiple: true, detailVisible: true },
    hidden: { detailVisible: false },
  },
}

describe('a rule', () => {
  /** As a look-up field does, with a list that lacks 99. */
  const nameOf = (value: DataValue) => {
    // Takes a single value and a list alike. Anything but numbers answers undefined, so the
    // message shows the operand itself, as with 'a'.
    const ids = [value].flat()
    if (ids.some((id) => typeof id !== 'number')) return undefined
    // The empty text for 99 makes checkRule answer 'Invalid value selected' in place of a message
    // with a blank name.
    return ids.includes(99) ? '' : ids.map((id) => `No. ${id}`).join(', ')
  }
  const messagesOf = (name: string, ruleValue: DataValue, value: DataValue) => {
    const ruleOperator = { ruleOperatorId: 1, name }
    return Validator.validateRules([{ ruleOperatorId: 1, ruleOperator, ruleValue }], value, nameOf)
  }

  // A text with a time but no offset is read as local time, so 8:00 AM is expected in whatever
  // time zone the tests run.
  const morning = new Date('2024-03-05T08:00')

  // Operands come both as plain values and as JSON text. For 1.234 the part after the point has
  // three digits, more than the 2 allowed. The allowed value '3' refuses the number 3, since a
  // number has no second reading as text.
  it.each([
    ['Equals', 'a', 'b', "Not equal to 'a'"],
    ['Equals', JSON.stringify(new Date('2024-03-05T09:30')), morning, "Not equal to '3/5/2024 9:30 AM'"],
    ['Equals', '[3,7]', [3], "Not equal to 'No. 3, No. 7'"],
    ['NotEquals', '[3,7]', [7, 3], "Should not be equal to 'No. 3, No. 7'"],
    ['NotEquals', JSON.stringify(morning), morning, "Should not be equal to '3/5/2024 8:00 AM'"],
    ['NotEquals', 5, 5, "Should not be equal to 'No. 5'"],
    ['NotEquals', 99, 99, 'Invalid value selected'],
    ['Required', null, '', 'Required'],
    ['NumericMaximum', 10, 12, 'Must not be greater than 10'],
    ['NumericMinimum', '10', 9.5, 'Must not be less than 10'],
    ['NumericMaximumDecimalPlaces', 2, 1.234, 'Must be less than 2 decimal places'],
    ['DateTimeMinimum', '2024-03-06', morning, 'Must not be earlier than 3/6/2024'],
    ['DateTimeMaximum', '2024-03-04', morning, 'Must not be after 3/4/2024'],
    ['DateTimeMinimum', '2024-03-06', '2024-03-05', 'Must not be earlier than 3/6/2024'],
    ['StringMinimumLength', 3, 'ab', 'Must be at least 3 characters long'],
    ['StringMaximumLength', 3, 'abcd', 'Must not be more than 3 characters long'],
    ['StringContains', 'x', 'abc', 'Must contain "x"'],
    ['StringStartsWith', 'b', 'abc', 'Must start with "b"'],
    ['StringEndsWith', 'b', 'abc', 'Must end with "b"'],
    ['AllowedValue', '["1","2"]', ['1', '3'], 'Invalid value selected'],
    ['AllowedValue', ['3'], 3, 'Invalid value selected'],
    ['SuppressedValue', '[4,5]', 5, 'Invalid value selected'],
  ])('%s %o refuses %o', (name, ruleValue, value, message) => {
    expect(messagesOf(name, ruleValue, value)).toEqual([message])
  })

  // Most of these pass because an empty value is skipped or a comparison with NaN is false, as for
  // 'abc' against 10. The operand '5' is read both as text and as a number and so equals 5,
  // whereas the number 5 doesn't equal the text '5'. A maximum of 2024-03-05 lasts until the end
  // of that day, so 8:00 that morning is within it.
  it.each([
    ['Equals', 'a', ''],
    ['Equals', '5', 5],
    ['Equals', '"a"', 'a'],
    ['Equals', JSON.stringify(morning), new Date(morning)],
    ['Equals', morning, morning.toISOString()],
    ['Equals', '[3,7]', [7, 3]],
    ['Equals', '[3,7]', []],
    ['NotEquals', '[3,7]', [3]],
    ['NotEquals', 5, '5'],
    ['NumericMaximum', 10, 'abc'],
    ['NumericMinimum', 10, null],
    ['NumericMaximumDecimalPlaces', 2, 5],
    ['DateTimeMinimum', '2024-03-05', '2024-03-05'],
    ['DateTimeMaximum', '2024-03-05', morning],
    ['StringMinimumLength', 3, ''],
    ['AllowedValue', '[1,2]', []],
    ['AllowedValue', '["1","2"]', '2'],
    ['SuppressedValue', '[4,5]', ''],
    ['ReadOnly', null, 'anything'],
  ])('%s %o accepts %o', (name, ruleValue, value) => {
    expect(messagesOf(name, ruleValue, value)).toEqual([])
  })

  it('stops the check when its operator is unknown', () => {
    // An operator without a check throws instead of passing the value unseen.
    expect(() => messagesOf('Rhymes', 'a', 'b')).toThrow('Rule Rhymes not found. Cannot process ValidationRule.')
  })
})

describe('a required field', () => {
  // Zero is missing for AssetId because the name ends in Id, but is a proper amount for
  // AmountPaid. TaskId passes with 0 because it is the key. An empty text counts as a number,
  // since Number('') is 0, and false is an answer while null is none.
  it.each([
    ['Description', 'System.String', '', 'Required'],
    ['Description', 'System.String', ' ', null],
    ['AssetId', 'System.String', 0, 'Required'],
    ['AmountPaid', 'System.Decimal', 0, null],
    ['Quantity', 'System.Double', 'abc', 'Required'],
    ['Quantity', 'System.Double', '', null],
    ['IsOpen', 'System.Boolean', false, null],
    ['IsOpen', 'System.Boolean', null, 'Required'],
    ['DueOn', 'System.DateTime', '1/1/0001', 'Required'],
    ['DueOn', 'System.DateTime', new Date(NaN), 'Required'],
    ['SiteIds', 'System.Double', [], 'Choose at least one'],
    ['SiteIds', 'System.Double', [3], null],
    ['Equipment', 'System.Collections.ICollection', [], 'Required'],
    ['TaskId', 'System.Double', 0, null],
  ])('%s (%s) with %o: %s', (fieldName, dataTypeName, value, message) => {
    const entry = entryOf(fieldName, { required: true, fieldType: typed(dataTypeName) })
    const validator = new Validator({ schema, editMetadata: [entry] })
    expect(validator.validateField('taskId', value, entry)).toBe(message)
  })
})

it('finds the faults of the fields that show', () => {
  const isRequired = { required: true }
  const maximum = { ruleOperatorId: 1, ruleOperator: { ruleOperatorId: 1, name: 'StringMaximumLength' }, ruleValue: 2 }
  // Three of the five entries must stay silent although the record lacks their values: the key,
  // the one that the schema hides and the one whose own visible is false. Bin Color isn't in the
  // schema and is still checked, under the name with an underscore.
  const validator = new Validator({
    schema,
    editMetadata: [
      entryOf('TaskId', isRequired),
      entryOf('Description', { validationRules: [maximum] }),
      entryOf('Hidden', isRequired),
      entryOf('Unseen', { ...isRequired, visible: false }),
      entryOf('Bin Color', { ...isRequired, custom: true }),
    ],
  })

  expect(validator.validateForm({ description: 'Brakes', Bin_Color: null })).toEqual({
    valid: false,
    errors: { description: ['Must not be more than 2 characters long'], Bin_Color: ['Required'] },
  })
  expect(validator.validateForm({ description: 'AC', Bin_Color: 'red' })).toEqual({ valid: true, errors: null })
})

it('asks the renderer about barcodes, once it is there', async () => {
  const dataType = { dataTypeId: 1, dataTypeName: DataTypes.DataTypeNames.BARCODE, typeDescription: 'UPC-A Barcode' }
  const entry = entryOf('Shelf Label', { custom: true, fieldType: { dataTypeId: 1, dataType } })
  // Without a schema the entry counts as shown whatever its visible says.
  const validator = new Validator({ editMetadata: [entry] })
  const errorsOf = (text: string) => validator.validateForm({ Shelf_Label: text }).errors

  // This has to come before the renderer is loaded: the same text is refused two lines on.
  expect(errorsOf('A-100')).toBeNull()
  await loadBarcodeRenderer()
  expect(errorsOf('A-100')).toEqual({ Shelf_Label: ['UPC-A must be 11 or 12 digits'] })
  expect(errorsOf('123456789012')).toBeNull()
  expect(errorsOf('')).toBeNull()
})

it('makes rules of the operators that the service knows', () => {
  const operator = { ruleOperatorId: 4, name: 'NumericMaximum' }
  // createValidationRule finds operators by name in this store, so it has to be filled first.
  useRuleOperators().ruleOperators = [operator]

  const rule = Validator.createValidationRule('NumericMaximum', 10)
  expect(rule).toEqual({ ruleOperatorId: 4, ruleOperator: operator, ruleValue: 10 })
  expect(() => Validator.createValidationRule('Rhymes', 10)).toThrow('Cannot create validation rule')
})
