/*
 * Checks the filter editor as an input of a form, where changes are written to the model as they
 * are made, without an Apply button. Most tests mount it by itself and compare the values it wrote
 * with the current one; the last one places it in a ContentForm to see whether the record may be
 * saved. The model holds a query with its operation, either as a record or as JSON text.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { registerComponents } from '../../core/registry'
import type { DataRecord } from '../../core/types'
import InputDropDown from '../../inputs/InputDropDown.vue'
import { mountInput } from '../../inputs/mountInput.fixture'
import ContentForm from '../../screens/form/ContentForm.vue'
import InputAdvancedFilter from './InputAdvancedFilter.vue'

/**
 * The gaps matter: site.name has no title and is shown by its path, and "category", which a later
 * test filters by, isn't described at all.
 */
const schema = {
  name: 'asset',
  properties: {
    year: { title: 'Year', type: 'number', inputType: 'InputNumber' },
    'site.name': { type: 'string' },
    bought: { title: 'Bought', type: 'date' },
  },
}
const resource = { schema, showFilter: true, showOrdering: true }

type Field = ReturnType<typeof mountInput>

async function press({ input }: Field, name: string) {
  const buttons = input.findAll('button')
  await buttons.find((button) => [button.text(), button.attributes('aria-label')].includes(name))?.trigger('click')
  await flushPromises()
}

/**
 * With several rows of the same kind, the last drop-down of that title is in the newest one.
 */
async function choose({ input }: Field, title: string, value: string) {
  const dropDowns = input.findAllComponents(InputDropDown).filter((one) => one.props('title') === title)
  dropDowns.at(-1)?.vm.$emit('update:modelValue', value)
  await flushPromises()
}

/**
 * The name sits beside the operation and isn't edited here, so it shows whether the rest of the
 * record survives a change.
 */
const stored = {
  name: 'Newer ones',
  operation: {
    filter: { logic: 'and', filters: [{ field: 'year', operator: 'gte', value: 2020 }] },
    orderBy: [{ title: null, field: 'site.name', dir: 'asc' }],
    groupBy: [],
    aggregates: [],
  },
}

it.each<[string, DataRecord | string]>([
  ['record', stored],
  ['text', JSON.stringify(stored)],
])('changes a query that was stored as a %s only where the person does', async (_, modelValue) => {
  const field = mountInput(InputAdvancedFilter, { modelValue, resource }, true)
  await flushPromises()
  // Opening a stored query must not count as changing it, so nothing has been written yet.
  expect(field.written).toEqual([])

  await press(field, 'Delete row 1')
  // Text comes back as a record once it is changed, since this field isn't declared as a string.
  // Only the sorting is emptied; the name and the filter stay.
  expect(field.value.value).toEqual({ ...stored, operation: { ...stored.operation, orderBy: [] } })
})

it('writes text into a field of texts, or the record would be stored without it', async () => {
  const field = mountInput(InputAdvancedFilter, { modelValue: null, type: 'string', resource })
  await press(field, 'Add Sort By')
  await choose(field, 'Field', 'year')
  // Parsing fails unless the field wrote JSON text, which is what the type "string" asks for.
  expect(JSON.parse(String(field.value.value)).operation.orderBy[0].field).toBe('year')
})

// An unfinished row shows a message but writes nothing. Once the field is chosen, the whole
// operation is written, with empty lists for the other parts and ascending order by default.
// Deleting the row brings back null, not an empty operation.
it('keeps the query as it was until a new row is filled in, and again once that is gone', async () => {
  const field = mountInput(InputAdvancedFilter, { modelValue: null, resource })
  await press(field, 'Add Sort By')
  expect(field.written).toEqual([])
  expect(field.input.text()).toContain('Something is not filled in yet')

  await choose(field, 'Field', 'year')
  expect(field.value.value).toEqual({
    operation: {
      filter: { logic: 'or', filters: [] },
      orderBy: [{ title: null, field: 'year', dir: 'asc' }],
      groupBy: [],
      aggregates: [],
    },
  })

  await press(field, 'Delete row 1')
  expect(field.value.value).toBeNull()
})

// Four conditions cover an ordinary comparison, a field without a description, and two date
// operators whose number is read differently: 2027 remains a year, but month 1 becomes January.
it('says in words what nobody can change here', async () => {
  const filters = [
    { field: 'year', operator: 'gte', value: 2020 },
    { field: 'category', operator: 'eq', value: 'Fuel' },
    { field: 'bought', operator: 'year', value: 2027 },
    { field: 'bought', operator: 'asofmonth', value: 1 },
  ]
  const modelValue = { operation: { ...stored.operation, filter: { logic: 'and', filters } } }
  const { input } = mountInput(InputAdvancedFilter, { modelValue, resource })
  await flushPromises()
  // The schema doesn't describe it.
  expect(input.get('.fixed-filter').text()).toBe('category Equals Fuel')

  // When readonly, all conditions turn into words and not just the one that can't be edited. One
  // text area holds the filter, joined by its own logic, and the next the sorting; no button is
  // left.
  const locked = mountInput(InputAdvancedFilter, { modelValue, resource, readonly: true }).input
  await flushPromises()
  expect(locked.findAll('textarea').map(({ element }) => element.value)).toEqual([
    [
      'Year Is Greater Than or Equal To 2020',
      'category Equals Fuel',
      'Bought Is in Year 2027',
      'Bought As of Month January',
    ].join('\nand '),
    'site.name, ascending',
  ])
  expect(locked.find('button').exists()).toBe(false)
})

// The resource gives a name in place of a schema, so the input has to fetch it. Only the first
// fetch fails, and the button must start a second one.
it('can read the fields of the other records again after a failure', async () => {
  const fetchSchema = vi.spyOn(ApiService, 'fetchSchema').mockRejectedValueOnce({ message: 'No connection' })
  // Keeps errors logged during this test out of its output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const field = mountInput(InputAdvancedFilter, { resource: { ...resource, schema: 'asset' } })
  await flushPromises()

  fetchSchema.mockResolvedValueOnce({ data: schema, status: 200, headers: {} })
  await press(field, 'Try again')
  expect(field.input.text()).toContain('Add a Filter to get started')
})

it('offers only the fields and operators that are allowed', async () => {
  // The field is written with an underscore here and with a dot in the list of allowed fields;
  // both must lead to the same field. The operators are offered in the order given.
  const filterAllowedOperators = { site_name: ['startswith', 'eq'] }
  const allowed = { ...resource, filterAllowedFields: ['site.name'], filterAllowedOperators }
  const field = mountInput(InputAdvancedFilter, { modelValue: null, resource: allowed })
  // Undefined when no drop-down has that title, so a missing one fails the comparison.
  const offered = (title: string) => {
    const dropDown = field.input.findAllComponents(InputDropDown).find((one) => one.props('title') === title)
    return dropDown?.props('data')?.map((option) => option.name ?? option.value)
  }
  await press(field, 'Add Filter')
  expect(offered('Field')).toEqual(['site.name'])
  await choose(field, 'Field', 'site.name')
  expect(offered('Operator')).toEqual(['startswith', 'eq'])
})

it('keeps the record from being saved while a row is not filled in, and marks only what is missing', async () => {
  setActivePinia(createPinia())
  // The form finds its inputs by the name in inputType, so this one has to be registered before
  // the form is mounted.
  registerComponents({ InputAdvancedFilter: () => Promise.resolve({ default: InputAdvancedFilter }) })
  const properties = { query: { inputType: 'InputAdvancedFilter', resource } }
  const item = { queryId: 1, query: stored }
  const form = mount(ContentForm, { props: { item, schema: { name: 'query', entityId: 'queryId', properties } } })
  await flushPromises()
  // Takes the place of the helper above, which expects a mounted input and not a whole form.
  const press = async (name: string) => {
    const buttons = form.findAll('button')
    await buttons.find((one) => [one.text(), one.attributes('aria-label')].includes(name))?.trigger('click')
    await flushPromises()
  }

  await press('Add Filter')
  expect(form.emitted('set-valid')?.at(-1)).toEqual([false])
  // The stored filter is complete, so the single mark belongs to the new row.
  expect(form.findAll('.danger')).toHaveLength(1)
  // Rows are counted from 1, so this is the one just added. Without it the form is valid again.
  await press('Delete this filter 2')
  expect(form.emitted('set-valid')?.at(-1)).toEqual([true])
})
