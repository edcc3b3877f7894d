import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { Schema, SchemaProperty } from './schema'
import {
  createNewItemFromSchema,
  resolveInputType,
  resolveTypeAndFormat,
  resolveValueFromInputType,
  schemaToEditMetadata,
  templateMetadataSchema,
} from './schemaFields'
import { useDataTypes } from './stores/dataTypes'

beforeEach(() => setActivePinia(createPinia()))

const schemaOf = (properties: Record<string, SchemaProperty>, required?: string[]): Schema => ({
  name: 'part',
  required,
  properties,
})

describe('createNewItemFromSchema', () => {
  it('gives every field the blank value of its control', () => {
    vi.useFakeTimers({ now: new Date('2024-03-05T14:07:00Z') })
    const properties = {
      name: { inputType: 'InputText' },
      orderedOn: { inputType: 'InputDate' },
      sites: { inputType: 'InputMultiSelect' },
    }
    expect(createNewItemFromSchema(schemaOf(properties))).toEqual({
      name: null,
      orderedOn: new Date('2024-03-05T14:07:00Z'),
      sites: [],
    })
    vi.useRealTimers()
  })

  it.each([
    ['{ "name": "part" }', 'Schema properties are undefined'],
    ['{ "name": "part", "properties": null }', 'Schema properties are not defined'],
  ])('fails on %s', (schema, message) => {
    expect(() => createNewItemFromSchema(JSON.parse(schema))).toThrow(message)
  })
})

describe('schemaToEditMetadata', () => {
  it('describes the fields that forms show', () => {
    useDataTypes().items = [{ dataTypeId: 7, dataTypeName: 'System.Double', typeDescription: 'Numeric' }]
    const schema = schemaOf(
      {
        quantity: { inputType: 'InputNumber', detailVisible: true, readonly: true },
        Bin_Color: { inputType: 'InputText', detailVisible: true, isCustomField: true },
        notes: { inputType: 'InputText' },
      },
      ['Quantity'],
    )
    const [quantity, custom, ...others] = schemaToEditMetadata(schema)

    expect(quantity).toMatchObject({ fieldName: 'Quantity', visible: true, readonly: true, required: true })
    expect(quantity.fieldType).toMatchObject({ dataTypeId: 7 })
    expect(custom).toMatchObject({ fieldName: 'Bin_Color', custom: true, required: false, validationRules: [] })
    expect(others).toEqual([])
  })

  it.each([
    [{ inputType: 'InputDropDown' }, 'System.Double'],
    [{ inputType: 'InputDropDown', type: 'string' }, 'System.String'],
    [{ inputType: 'InputCurrency' }, 'System.Decimal'],
    [{ inputType: 'InputDateTime' }, 'System.DateTime'],
    [{ inputType: 'InputButtonGroup', type: 'boolean' }, 'System.Boolean'],
    [{ inputType: 'InputButtonGroup' }, 'System.String'],
  ])('knows the data type of %o before the list of data types has come', (property, dataTypeName) => {
    const [entry] = schemaToEditMetadata(schemaOf({ field: { ...property, detailVisible: true } }))
    expect(entry.fieldType.dataType).toMatchObject({ dataTypeName })
  })
})

it('finds the schema of a collection and the collection of a schema', () => {
  expect(templateMetadataSchema('persons-asset')).toBe('driver-assignment')
  expect(templateMetadataSchema('driver-assignment', true)).toBe('persons-asset')
  expect(templateMetadataSchema('task', true)).toBe('task')
})

it('falls back on plain text and an unformatted column for unknown data types, and says so in the log', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()

  expect(resolveInputType({ typeDescription: 'Multiple Selection List' })).toBe('InputCustomSpecDropDown')
  expect(resolveTypeAndFormat({ dataTypeName: 'System.Timespan' })).toEqual({ type: 'date', format: 'g' })
  expect(log).not.toHaveBeenCalled()

  expect(resolveInputType({ typeDescription: 'Color' })).toBe('InputText')
  expect(resolveTypeAndFormat({ dataTypeName: 'System.Color' })).toEqual({ type: null, format: null })
  expect(log.mock.calls).toEqual([['Invalid TypeDescription "Color"'], ['Invalid dataTypeName "System.Color"']])
})

it.each([
  [12, 'InputText', '12'],
  [null, 'InputText', null],
  ['4.5', 'InputNumber', 4.5],
  [null, 'InputNumber', null],
  ['', 'InputNumber', ''],
  ['false', 'InputBoolean', true],
  [0, 'InputBoolean', false],
  ['[3,5]', 'InputCustomSpecDropDown', [3, 5]],
  ['12', 'InputNineDigitOptional', 12],
  ['[1,null,null]', 'InputNineDigitOptional', [1, null, null]],
  ['2024-03-05', 'InputDate', '2024-03-05'],
])('turns the stored %o into what %s edits', (stored, inputType, value) => {
  expect(resolveValueFromInputType(stored, inputType)).toEqual(value)
})
