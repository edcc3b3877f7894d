/*
 * Pins down how schema properties turn into edit metadata, how names of child collections
 * translate into schema names and back, and how data types select a control and a column format.
 * Before each test Pinia starts anew, so the list of data types that one test fills is gone when
 * the next one needs it to be missing.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { Schema, SchemaProperty } from './schema'
import { resolveInputType, resolveTypeAndFormat, schemaToEditMetadata, templateMetadataSchema } from './schemaFields'
import { useDataTypes } from './stores/dataTypes'

beforeEach(() => setActivePinia(createPinia()))

const schemaOf = (properties: Record<string, SchemaProperty>, required?: string[]): Schema => ({
  name: 'part',
  required,
  properties,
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
    // `notes` lacks `detailVisible`, so it must yield no entry; `others` would catch it.
    const [quantity, custom, ...others] = schemaToEditMetadata(schema)

    // The schema requires "Quantity" while the property is called "quantity": the two are compared
    // without regard to case.
    expect(quantity).toMatchObject({ fieldName: 'Quantity', visible: true, readonly: true, required: true })
    // "InputNumber" leads to "System.Double", and that name finds the id 7 in the list.
    expect(quantity.fieldType).toMatchObject({ dataTypeId: 7 })
    expect(custom).toMatchObject({ fieldName: 'Bin_Color', custom: true, required: false, validationRules: [] })
    expect(others).toEqual([])
  })

  // A drop-down counts as a number unless its type is "string", a button group as text unless its
  // type is "boolean".
  it.each([
    [{ inputType: 'InputDropDown' }, 'System.Double'],
    [{ inputType: 'InputDropDown', type: 'string' }, 'System.String'],
    [{ inputType: 'InputCurrency' }, 'System.Decimal'],
    [{ inputType: 'InputDateTime' }, 'System.DateTime'],
    [{ inputType: 'InputButtonGroup', type: 'boolean' }, 'System.Boolean'],
    [{ inputType: 'InputButtonGroup' }, 'System.String'],
  ])('knows the data type of %o before the list of data types has come', (property, dataTypeName) => {
    const [entry] = schemaToEditMetadata(schemaOf({ field: { ...property, detailVisible: true } }))
    // The name has to be right even without the list, because validation goes by it and not by the
    // id.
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
  // Known types must leave the log empty; this also ensures that the two messages expected below
  // come from the unknown ones.
  expect(log).not.toHaveBeenCalled()

  expect(resolveInputType({ typeDescription: 'Color' })).toBe('InputText')
  expect(resolveTypeAndFormat({ dataTypeName: 'System.Color' })).toEqual({ type: null, format: null })
  expect(log.mock.calls).toEqual([['Invalid TypeDescription "Color"'], ['Invalid dataTypeName "System.Color"']])
})
