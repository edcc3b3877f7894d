/*
 * Works the filter editor the way a person would and compares the operation that it emits when
 * Apply is pressed. The helpers open an editor, press buttons by name and choose in drop-downs; a
 * refused Apply shows up as a missing event and, in places, as a toast. The tests go from stored
 * operations that must come back unchanged, through building and removing conditions, to totals.
 * Where a chosen record needs its text, the reads of ApiService are mocked.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import type { ApiResponse, QueryFilter, QueryOperation } from '../../core/types'
import { deepCopy } from '../../core/values'
import InputDropDown from '../../inputs/InputDropDown.vue'
import AdvancedFilter from './AdvancedFilter.vue'

beforeEach(() => {
  setActivePinia(createPinia())
  // The array is shared by the whole module, so it is emptied in place; otherwise a toast of an
  // earlier test could be taken for a new one.
  toasts.length = 0
  const observer = { observe: () => {}, unobserve: () => {}, disconnect: () => {} }
  vi.stubGlobal(
    'IntersectionObserver',
    vi.fn(function () {
      // A function called with new that returns an object yields that object, so whoever creates
      // an observer gets this one, which does nothing.
      return observer
    }),
  )
})

const fieldType = { dataType: { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' } }
const customField = { customFieldId: 1, customFieldName: 'Service Area', fieldType }
/**
 * The listed site has an id but no name, so choosing it makes the editor read the record.
 */
const sites = { service: 'sites', resource: 'sites/list', value: 'siteId', text: 'name', data: [{ siteId: 4 }] }
/**
 * Two pairs belong together here: siteId with site.name, and componentCodeId with
 * componentCode.description. A filter names the text field, while the id goes along as its
 * alternate. Service_Area is the key of a custom field whose name has a space.
 */
const schema = {
  name: 'asset',
  entity: 'Asset',
  properties: {
    assetNumber: { title: 'Asset Number', type: 'string', inputType: 'InputText' },
    year: { title: 'Year', type: 'number', inputType: 'InputNumber', format: 'n' },
    isActive: { title: 'Active', type: 'boolean', inputType: 'InputBoolean' },
    purchased: { title: 'Purchased', type: 'date', inputType: 'InputDate' },
    inspected: { title: 'Inspected', type: 'date', inputType: 'InputDateTime' },
    Service_Area: { title: 'Service Area', type: 'string', inputType: 'InputText', customField },
    siteId: { title: 'Site', type: 'number', inputType: 'InputDropDown', resource: sites },
    'site.name': { title: 'Site', type: 'string' },
    componentCodeId: { title: 'Component', type: 'number', inputType: 'InputNineDigitOptional' },
    'componentCode.description': { title: 'Component', type: 'string' },
  },
}

const open = (operation: QueryOperation = {}) =>
  mount(AdvancedFilter, { props: { schema, operation }, attachTo: document.body })
type Editor = ReturnType<typeof open>

/**
 * Finds a button by its text or by its label for screen readers. If there is none, nothing is
 * pressed and the test fails at a later expectation.
 */
async function press(editor: Editor, name: string) {
  const buttons = editor.findAll('button')
  await buttons.find((button) => [button.text(), button.attributes('aria-label')].includes(name))?.trigger('click')
  await flushPromises()
}

/**
 * Gives the last operation emitted so far, or undefined if there was none. After an Apply that
 * succeeded, a refused one would still return the earlier operation, so refusals are tested before
 * the first success.
 */
async function apply(editor: Editor) {
  await press(editor, 'Apply')
  return editor.emitted<[QueryOperation]>('set-operation')?.at(-1)?.[0]
}

/** Chooses in the last drop-down of that title. */
async function choose(editor: Editor, title: string, value: string | number) {
  // A new row stands at the end, so the last drop-down with that title belongs to the row just
  // added.
  const dropDowns = editor.findAllComponents(InputDropDown).filter((one) => one.props('title') === title)
  dropDowns.at(-1)?.vm.$emit('update:modelValue', value)
  await flushPromises()
}

async function addFilter(editor: Editor, field: string, operator: string) {
  await press(editor, 'Add Filter')
  await choose(editor, 'Field', field)
  await choose(editor, 'Operator', operator)
}

const is = (field: string, value: unknown, operator = 'eq') => ({ field, operator, value })
/**
 * The form in which a chosen record is stored: its text as the value, its id beside it.
 */
const isSite = (value: string, id: number) => ({
  ...is('site.name', value),
  alternateField: 'siteId',
  alternateValue: id,
})

// Each case could be mistaken for something the editor knows and be rewritten on the way. Two "not
// equal" conditions joined by "or" are an example: year 1 passes the second and year 2 the first,
// so nothing is excluded. Joined by "and" they exclude both years, and neither form may turn into
// the other.
it.each<[string, QueryFilter['filters']]>([
  ['plain conditions', [is('year', 0), is('isActive', false), is('assetNumber', null, 'isnull')]],
  ['paths and custom fields', [is('site.name', 'North'), is('site_name', 'North'), is('Service_Area', 'A_B')]],
  ['fields that the schema lacks', [is('Other_Area', 'x'), is('disposition.status.name', 'Open')]],
  ['one of several values', [{ logic: 'or', filters: [isSite('North', 4), isSite('South', 5)] }]],
  ['none of several values', [{ logic: 'and', filters: [is('year', 1, 'neq'), is('year', 2, 'neq')] }]],
  ['choices that exclude nothing', [{ logic: 'or', filters: [is('year', 1, 'neq'), is('year', 2, 'neq')] }]],
  ['choices between fields', [{ logic: 'or', filters: [is('year', 1), is('assetNumber', '1')] }]],
  ['groups in groups', [{ logic: 'or', filters: [is('year', 1), { logic: 'and', filters: [is('year', 2)] }] }]],
  [
    'lists and values of the record',
    [is('year', [1, 2], 'in'), { field: 'a', operator: 'eq', sourceValue: 'assetId' }],
  ],
])('sends %s as they were stored', async (_, filters) => {
  // Sorting has entries with and without a title or direction, and the names use both dots and
  // underscores. None of this may be evened out.
  const operation: QueryOperation = {
    page: 1,
    amount: 10,
    filter: { logic: 'and', filters },
    orderBy: [{ title: null, field: 'site.name', dir: 'desc' }, { field: 'Service_Area' }, { field: 'Other_Area' }],
    groupBy: [{ field: 'site_name', dir: 'desc', aggregates: [{ aggregate: 'count', field: null, column: 'year' }] }],
    aggregates: [],
  }
  // Compared twice below: with what is emitted, and with the object that was passed in, which the
  // editor must not write to.
  const before = deepCopy(operation)

  expect(await apply(open(operation))).toEqual(before)
  expect(operation).toEqual(before)
})

// A row without a value is refused first. Then two values are entered, and they become a group of
// two conditions on the same field.
it('builds a condition from a field, an operator and several values', async () => {
  const editor = open()
  await addFilter(editor, 'assetNumber', 'doesnotcontain')
  expect(await apply(editor)).toBeUndefined()
  expect(toasts.at(-1)?.text).toBe('Please check all filters before saving.')

  await press(editor, 'Add value')
  for (const [index, input] of editor.findAll('.filter-values input').entries()) {
    await input.setValue(`X${index}`)
    await input.trigger('focusout')
  }
  const condition = (value: string) => is('assetNumber', value, 'doesnotcontain')
  // A negative operator needs "and": with "or", a number that contains X0 but not X1 would still
  // pass.
  const both = { logic: 'and', filters: [condition('X0'), condition('X1')] }
  expect((await apply(editor))?.filter?.filters).toMatchObject([both])
})

// A day stays a day, even for "inspected" when the operator is eq. With gt the same field takes a
// time, and 08:00 on the local clock, six hours behind UTC here, is sent as 14:00Z. The entered
// "0" must become the number 0 and not count as empty.
it.each([
  ['purchased', 'gte', '2026-03-05', '2026-03-05'],
  ['inspected', 'eq', '2026-03-05', '2026-03-05'],
  ['inspected', 'gt', '2026-03-05T08:00', '2026-03-05T14:00:00.000Z'],
  ['year', 'eq', '0', 0],
])('takes for %s %s the date or number that was entered', async (field, operator, entered, value) => {
  const editor = open()
  await addFilter(editor, field, operator)
  await editor.get('.filter-values input').setValue(entered)
  expect((await apply(editor))?.filter?.filters).toMatchObject([is(field, value, operator)])
})

// Text without a zone is shown as it stands, while 14:00Z is shown as 08:00 local time. Both look
// alike in the input, yet each must go back in the form it came in.
it.each([
  ['elsewhere', '2026-03-05T08:00:00'],
  ['here', '2026-03-05T14:00:00.000Z'],
])('shows a time that was stored %s by the clock, and sends it as it was', async (_, value) => {
  const filters = [is('inspected', value, 'gte')]
  const editor = open({ filter: { filters } })
  expect(editor.get<HTMLInputElement>('.filter-values input').element.value).toBe('2026-03-05T08:00')
  expect((await apply(editor))?.filter?.filters).toEqual(filters)
})

it('names a chosen record by its text and its id, and waits until the text is known', async () => {
  // The promise runs its callback at once, so answer is already the real resolver when it is
  // called below. Until then the read stays open.
  let answer: (site: ApiResponse) => void = () => {}
  const reading = new Promise<ApiResponse>((resolve) => (answer = resolve))
  const fetchItem = vi.spyOn(ApiService, 'fetchItem').mockReturnValueOnce(reading)
  const editor = open()
  await addFilter(editor, 'site.name', 'eq')
  await choose(editor, 'Value', 4)
  expect(fetchItem).toHaveBeenCalledWith('sites', 'sites', '4')
  // The id alone isn't enough: Apply is refused as long as the name hasn't arrived.
  expect(await apply(editor)).toBeUndefined()

  answer({ data: { siteId: 4, name: 'North' }, status: 200, headers: {} })
  const isNorth = [isSite('North', 4)]
  // Apply is pressed again until the name has reached the row.
  await vi.waitFor(async () => expect((await apply(editor))?.filter?.filters).toMatchObject(isNorth))

  fetchItem.mockRejectedValueOnce({ message: 'No connection' })
  await choose(editor, 'Value', 5)
  expect(toasts.at(-1)?.text).toBe('No connection')
  // The failed read leaves the row without a text, and exactly one cell is marked for it.
  expect(editor.findAll('.row-cell.danger')).toHaveLength(1)
})

it('chooses any level of a maintenance code by itself', async () => {
  const componentCode = { description: 'Brake Pad' }
  const data = [{ componentCodeId: 7, componentCode }]
  const fetchItemList = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue({ data, status: 200, headers: {} })
  const editor = open()
  await addFilter(editor, 'componentCode.description', 'eq')
  await choose(editor, 'Value', 7)
  // The code is looked up by its id, with the related ComponentCode included, because the
  // description that becomes the value sits in that nested record.
  expect(fetchItemList).toHaveBeenLastCalledWith('maintenance', 'componentcodeconfigs', {
    filter: { logic: 'and', filters: [is('componentCodeId', 7)] },
    expands: [{ name: 'ComponentCode' }],
  })
  expect((await apply(editor))?.filter?.filters).toMatchObject([
    { value: 'Brake Pad', alternateField: 'componentCodeId', alternateValue: 7 },
  ])
})

// The typed text is never confirmed by leaving the input. It has to vanish with the first row and
// must not turn up in the second, which moves into its place.
it('removes the row whose button is pressed, with what is being typed there', async () => {
  const editor = open({ filter: { filters: [is('assetNumber', 'A'), is('assetNumber', 'B')] } })
  await editor.get('.filter-values input').setValue('typed')
  await press(editor, 'Delete this filter 1')
  expect((await apply(editor))?.filter?.filters).toEqual([is('assetNumber', 'B')])
})

it('puts a total under its own field until another column is chosen', async () => {
  const editor = open()
  // Reads the first total of the latest Apply, so it can be used after each change.
  const applied = async () => (await apply(editor))?.aggregates?.[0]
  await press(editor, 'Add Aggregate')
  await choose(editor, 'Function', 'sum')
  await choose(editor, 'Perform On', 'year')
  expect(await applied()).toMatchObject({ field: 'year', column: 'year' })
  // From here on the column is the person's own choice and stays when the field changes. It is
  // sent as site_name, with an underscore in place of the dot.
  await choose(editor, 'In Column', 'site.name')
  await choose(editor, 'Perform On', 'assetNumber')
  expect(await applied()).toMatchObject({ field: 'assetNumber', column: 'site_name' })
})

// A sum without a field is refused. Changing it to a count makes it valid and also drops the year
// that was chosen before, so the field is sent as null.
it('asks for a field in every total but a count', async () => {
  const editor = open()
  await press(editor, 'Add Aggregate')
  await choose(editor, 'In Column', 'site.name')
  await choose(editor, 'Function', 'sum')
  expect(await apply(editor)).toBeUndefined()
  await choose(editor, 'Perform On', 'year')
  await choose(editor, 'Function', 'count')
  expect((await apply(editor))?.aggregates).toEqual([
    { title: null, aggregate: 'count', field: null, column: 'site_name' },
  ])
})
