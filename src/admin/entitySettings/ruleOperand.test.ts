/*
 * Checks which control the value of a rule gets, for pairs of an operator and the control of the
 * field.
 */
import { expect, it } from 'vitest'
import { ruleOperand } from './ruleOperand'

// The operator goes first: a numeric maximum gets a number control even on InputLocation, while
// NotEquals depends on the field's own control and gets none there. Lists of values take several
// only where the control can hold them, so not for InputNumber.
it.each([
  ['Required', 'InputNumber', undefined],
  ['ReadOnly', 'InputText', undefined],
  [undefined, 'InputText', undefined],
  ['Equals', 'InputCurrency', { inputType: 'InputCurrency' }],
  ['NotEquals', 'InputLocation', undefined],
  ['NumericMaximum', 'InputLocation', { inputType: 'InputNumber' }],
  ['StringMinimumLength', 'InputText', { inputType: 'InputNumber' }],
  ['StringContains', 'InputString', { inputType: 'InputText' }],
  ['DateTimeMaximum', 'InputDateTime', { inputType: 'InputDate' }],
  ['AllowedValue', 'InputDropDown', { inputType: 'InputDropDown', multiple: true }],
  ['AllowedValue', 'InputText', { inputType: 'InputText', multiple: true }],
  ['SuppressedValue', 'InputNumber', { inputType: 'InputNumber' }],
])('a rule "%s" on a field of %s compares with %o', (operator, fieldInput, operand) => {
  expect(ruleOperand(operator, fieldInput)).toEqual(operand)
})
