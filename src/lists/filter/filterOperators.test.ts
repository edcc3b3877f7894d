/*
 * Checks the path from a field's schema property to the operators offered for it, and from a
 * chosen operator to the control that its value is entered with. The real operator table and
 * control choice run here, so changing a row, its order or a title there shows up as a failure.
 */
import { expect, it } from 'vitest'
import InputButtonGroup from '../../inputs/InputButtonGroup.vue'
import InputDropDown from '../../inputs/InputDropDown.vue'
import InputNumber from '../../inputs/InputNumber.vue'
import InputText from '../../inputs/InputText.vue'
import { filterOperator, offeredOperators, operatorTitle, operatorWords } from './filterOperators'
import { valueControl } from './values/valueControl'

/**
 * The order counts, as toEqual compares position by position and operators come in table order.
 */
const choice = ['Equals', 'Does Not Equal', 'Is Empty', 'Is Not Empty', 'Is Null', 'Is Not Null']
const text = ['Contains', 'Does Not Contain', 'Starts With', 'Ends With', ...choice]
const comparison = ['Is Greater Than', 'Is Less Than', 'Is Greater Than or Equal To', 'Is Less Than or Equal To']

it.each([
  [{ inputType: 'InputText', type: 'string' }, text],
  [{ inputType: 'InputBarcode', type: 'barcode' }, text],
  [{ inputType: 'InputBoolean', type: 'boolean' }, choice],
  [{ inputType: 'InputYear', type: 'number' }, [...choice, 'Is in Current Year', 'Is in Current Month']],
  [{ inputType: 'InputCurrency', type: 'number' }, [...choice, ...comparison]],
  [{ type: 'number' }, [...choice, ...comparison]],
])('offers the operators that fit %o', (property, titles) => {
  // A barcode has no entry in the table of inputs and falls back to the text operators; a bare
  // number type is treated as InputNumber.
  expect(offeredOperators(property).map(({ title }) => title)).toEqual(titles)
})

it('speaks of days where the field is a date', () => {
  const titles = offeredOperators({ inputType: 'InputDate', type: 'date' }).map(({ title }) => title)
  // Six choices, four comparisons and fifteen date operators make 25, so the slice from 6 to 10
  // holds the comparisons.
  expect(titles).toHaveLength(25)
  expect(titles.slice(6, 10)).toEqual(['Is After', 'Is Before', 'Is On or After', 'Is On or Before'])
  expect(operatorWords('gte', { type: 'date' })).toBe('Is On or After')
  // Without a field the list title is used, not the "Does Not Equal" by which people choose it.
  expect(operatorTitle('neq')).toBe('Not Equals')
})

it('has a fitting control for every value that an operator takes', () => {
  const isText = (property: object, operator: string) => {
    const found = filterOperator(operator)
    return found && valueControl(property, found).control === InputText
  }
  for (const inputType of ['InputDate', 'InputDateTime', 'InputTime', undefined]) {
    const property = { inputType, type: 'date' }
    // Operators without an entry, such as "ytd", take no value and need no control.
    const withValue = offeredOperators(property).filter(({ value }) => filterOperator(value)?.entry)
    expect(withValue.filter(({ value }) => isText(property, value))).toEqual([])
  }
  expect(isText({ inputType: 'InputBarcode', type: 'barcode' }, 'contains')).toBe(true)
})

it('lets people choose what they also choose in forms', () => {
  const entryFor = (property: object, operator = 'eq') => {
    const found = filterOperator(operator)
    return found && valueControl(property, found)
  }
  const fuel = { inputType: 'InputButtonGroup', type: 'string', data: ['Diesel', 'Electric'] }
  expect(entryFor(fuel)).toMatchObject({ control: InputButtonGroup, binding: { data: fuel.data } })
  // A part of a text can't be picked from a list, so "contains" takes free text even here.
  expect(entryFor(fuel, 'contains')?.control).toBe(InputText)
  expect(entryFor({ inputType: 'InputDuration', type: 'number' })?.control).toBe(InputNumber)
  expect(entryFor({ inputType: 'InputMultiSelect', type: 'number' })?.control).toBe(InputDropDown)

  const isActive = { field: 'isActive', operator: 'eq', value: true }
  const ofThisSite = { field: 'siteId', operator: 'eq', sourceValue: 'siteId' }
  const resource = { operation: { filter: { logic: 'and', filters: [isActive, ofThisSite] } } }
  const person = entryFor({ inputType: 'InputDropDown', type: 'number', resource })
  // The condition with a sourceValue depends on the record being edited, which a query doesn't
  // have, so it is dropped.
  expect(person?.binding.resource.operation.filter.filters).toEqual([isActive])

  // With no type or resource given, the custom field's id alone must yield the list of values.
  const keysKeptAt = { inputType: 'InputCustomSpecDropDown', customField: { customFieldId: 11 } }
  expect(entryFor(keysKeptAt)?.binding.resource.operation.filter.filters).toEqual([
    { field: 'customFieldId', operator: 'eq', value: 11 },
  ])
})
