/*
 * Uses the drop-down field as a person with keys and mouse does, and checks what it shows, writes
 * and emits. Options come from data or are read through ApiService, which some cases answer by
 * hand to control when they arrive. Keys pressed on the combobox begin a search; Tab or a press
 * elsewhere leaves it, and the text is matched as soon as the options allow. A single fit is
 * written, whereas a text that fits none or several stays with a message. The flushes between
 * steps matter, since options and matches arrive through promises.
 */
import { DOMWrapper, flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { PATIENCE } from '../core/inTime'
import { useDevice } from '../core/stores/device'
import SelectWindow from './dropdown/SelectWindow.vue'
import InputDropDown from './InputDropDown.vue'
import { mountInput } from './mountInput.fixture'

/**
 * The ids run from 1 to 4. Blackcherry contains cherry, so both che and rry fit two options, while
 * ban fits Banana alone.
 */
const data = ['Apple', 'Banana', 'Cherry', 'Blackcherry'].map((name, index) => ({ id: index + 1, name }))
const fruit = { title: 'Fruit', data, valueName: 'id', displayValueName: 'name' }

it('says what is chosen, and takes another option from the keyboard', async () => {
  const { input, written } = mountInput(InputDropDown, { ...fruit, modelValue: 2 })
  await flushPromises()
  const field = input.get('[role=combobox]')
  expect(field.text()).toBe('Banana')
  expect(input.emitted('input-ready')).toEqual([[data]])

  for (const key of 'CHE') await field.trigger('keydown', { key })
  await flushPromises()
  // Looked up from the body of the page, as the wrapper of the field finds only what lies inside
  // its own element.
  const search = new DOMWrapper(document.body).get<HTMLInputElement>('[aria-label=Search]')
  expect(search.element.value).toBe('CHE')
  // From the search box into the list, to what was found.
  await search.trigger('keydown', { key: 'ArrowDown' })
  await search.trigger('keydown', { key: 'Enter' })
  await flushPromises()
  expect(written).toEqual([3])
  expect(field.text()).toBe('Cherry')

  // Delete on the field itself clears the choice without a search.
  await field.trigger('keydown', { key: 'Delete' })
  expect(written).toEqual([3, null])
})

it('says at the Enter key why a text chooses nothing, and takes what the person then marks', async () => {
  const { input, written } = mountInput(InputDropDown, fruit)
  await flushPromises()
  for (const key of 'rry') await input.get('[role=combobox]').trigger('keydown', { key })
  const page = new DOMWrapper(document.body)
  const press = (key: string) => page.get('[aria-label=Search]').trigger('keydown', { key })
  // Nothing is marked yet, and rry fits both Cherry and Blackcherry, so Enter must explain itself
  // instead of picking one.
  await press('Enter')
  await flushPromises()
  expect(page.get('[role=alert]').text()).toBe('“rry” fits several of the choices')
  expect(written).toEqual([])
  // Marks the first match, Cherry, which Enter then takes although the text still fits two.
  await press('ArrowDown')
  await press('Enter')
  expect(written).toEqual([3])
})

it('shows several as tags, each of which can be closed', async () => {
  const { input, written } = mountInput(InputDropDown, { ...fruit, multiple: true, modelValue: [3, 1] })
  await flushPromises()
  await input.get('[aria-label="Remove Cherry"]').trigger('click')
  expect(written).toEqual([[1]])
})

it('goes on at the Tab key, and takes what has been typed as soon as it is found', async () => {
  const sites = [1, 2].map((siteId) => ({ siteId, name: `Site ${siteId}` }))
  // Does nothing until the service is asked a second time; from then on, calling it answers that
  // request.
  let find = () => {}
  // The first read brings Site 1 only, so the typed 2 fits nothing before the second read is
  // answered.
  vi.spyOn(ApiService, 'fetchItemList')
    .mockResolvedValueOnce(answer(sites.slice(0, 1)))
    .mockImplementation(() => new Promise((resolve) => (find = () => resolve(answer(sites)))))
  const resource = { service: 'sites', resource: 'sites', value: 'siteId', text: 'name' }
  const { input, written } = mountInput(InputDropDown, { title: 'Site', resource })
  await useDevice().getDeviceInformation()
  await flushPromises()

  const field = input.get<HTMLElement>('[role=combobox]')
  await field.trigger('keydown', { key: '2' })
  const search = new DOMWrapper(document.body).get('[aria-label=Search]')
  await search.trigger('keydown', { key: 'Tab' })
  // The list closes at once, while the search for what was typed goes on behind it.
  expect(input.get('[role=combobox]').attributes('aria-expanded')).toBe('false')
  expect(written).toEqual([])
  find()
  await flushPromises()
  expect(written).toEqual([2])
})

it('says so when the person comes back before what was typed is found', async () => {
  // The second read never ends, so the search stays open for as long as the case needs it.
  vi.spyOn(ApiService, 'fetchItemList')
    .mockResolvedValueOnce(answer([{ siteId: 1, name: 'Site 1' }]))
    .mockReturnValue(new Promise(() => {}))
  const resource = { service: 'sites', resource: 'sites', value: 'siteId', text: 'name' }
  const { input } = mountInput(InputDropDown, { title: 'Site', resource })
  await useDevice().getDeviceInformation()
  await flushPromises()

  // Faked only from here, so the flushes above run on real timers and PATIENCE can then pass
  // without a real wait.
  vi.useFakeTimers()
  const field = input.get<HTMLElement>('[role=combobox]')
  await field.trigger('keydown', { key: '2' })
  await field.trigger('keydown', { key: 'Tab' })
  expect(input.findComponent(InputDropDown).emitted('finding')).toEqual([[true]])
  await field.trigger('click')
  // The click brings the person back to the field, which calls off the pending match and reports
  // so with false.
  expect(input.findComponent(InputDropDown).emitted('finding')).toEqual([[true], [false]])

  // Nor does a Save wait for ever.
  await field.trigger('keydown', { key: 'Tab' })
  // Nobody comes back this time, so the search is given up only when PATIENCE has run out.
  await vi.advanceTimersByTimeAsync(PATIENCE)
  vi.useRealTimers()
  expect(input.findComponent(InputDropDown).emitted('finding')).toEqual([[true], [false], [true], [false]])
})

it('keeps what is typed ahead until the options are there, and the choice that they depend on', async () => {
  let find = () => {}
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(
    () => new Promise((resolve) => (find = () => resolve(answer([{ storeId: 7, name: 'Fuel Island' }])))),
  )
  await useDevice().getDeviceInformation()
  // Reactive, because the filter takes its siteId from this record and the field has to notice
  // when one is chosen.
  const item = reactive({ siteId: null as number | null })
  const operation = { filter: { filters: [{ field: 'siteId', operator: 'eq', sourceValue: 'siteId' }] } }
  const resource = { service: 'inventory', resource: 'stores', value: 'storeId', text: 'name', operation }
  const { input, written } = mountInput(InputDropDown, { title: 'Storeroom', resource, item })
  await flushPromises()

  const field = input.get<HTMLButtonElement>('[role=combobox]')
  // Without a site there are no options yet, but the field must stay usable so that people can
  // type ahead.
  expect(field.element.disabled).toBe(false)
  for (const key of 'fuel') await field.trigger('keydown', { key })
  await field.trigger('keydown', { key: 'Tab' })
  await flushPromises()
  expect(field.text()).toBe('fuel')
  expect(written).toEqual([])

  item.siteId = 1
  // The request goes out during this flush and sets find anew. Called any earlier, find would not
  // answer the request for site 1.
  await flushPromises()
  find()
  await flushPromises()
  // The text typed before there was a site is matched now: fuel fits Fuel Island alone, which is
  // 7.
  expect(written).toEqual([7])
  expect(field.text()).toBe('Fuel Island')
})

it.each([
  ['takes what fits one option alone', 'harbor', ['Harbor Yard', [2]]],
  ['chooses nothing where several fit', 'yard', ['“yard” fits several of the choices', []]],
])('%s once the options are there, for whoever has pressed elsewhere before', async (_, text, outcome) => {
  const sites = answer(['North Yard', 'Harbor Yard'].map((name, index) => ({ siteId: index + 1, name })))
  let find = () => {}
  vi.spyOn(ApiService, 'fetchItemList')
    .mockImplementationOnce(() => new Promise((resolve) => (find = () => resolve(sites))))
    .mockResolvedValue(sites)
  const resource = { service: 'sites', resource: 'sites', value: 'siteId', text: 'name' }
  const { input, written } = mountInput(InputDropDown, { title: 'Site', resource })
  await useDevice().getDeviceInformation()
  // Nothing is flushed in between, so the keys come while the first read is still unanswered.
  const field = input.get('[role=combobox]')
  for (const key of text) await field.trigger('keydown', { key })
  // Emitted by the window itself, in place of a real press somewhere else on the page.
  input.findComponent(SelectWindow).vm.$emit('press-elsewhere')
  await flushPromises()
  find()
  await flushPromises()
  const message = input.find('.error-message')
  // One comparison serves both rows: the message where there is one, otherwise the text of the
  // field. Harbor fits site 2 alone, while yard is in both names.
  expect([message.exists() ? message.text() : field.text(), written]).toEqual(outcome)
})

it('keeps what can not be found, marked, until Escape brings back what was chosen', async () => {
  await useDevice().getDeviceInformation()
  const { input, written } = mountInput(InputDropDown, { ...fruit, modelValue: 2 })
  await flushPromises()
  const field = input.get<HTMLElement>('[role=combobox]')
  for (const key of ['p', 'e', 'a', 'r', 'Tab']) await field.trigger('keydown', { key })
  await flushPromises()
  // The text stays in sight though it fits nothing, and the record keeps its 2 meanwhile.
  expect(field.text()).toBe('pear')
  expect(input.get('.error-message').text()).toBe('“pear” is none of the choices')

  await field.trigger('keydown', { key: 'Escape' })
  expect(field.text()).toBe('Banana')
  // Nothing was ever written, so Escape only has to drop the text and its message.
  expect([input.find('.error-message').exists(), written]).toEqual([false, []])
})

it('adds what is typed to several, unless it is among them', async () => {
  await useDevice().getDeviceInformation()
  const { input, written } = mountInput(InputDropDown, { ...fruit, multiple: true, modelValue: [1] })
  await flushPromises()
  const field = input.get<HTMLElement>('[role=combobox]')
  for (const text of ['apple', 'ban']) {
    for (const key of [...text, 'Tab']) await field.trigger('keydown', { key })
    await flushPromises()
  }
  // Apple is among the chosen already and writes nothing, where toggling would have removed it.
  // Only ban writes, adding 2 to the 1.
  expect(written).toEqual([[1, 2]])
})

it('lets people search for the next of several as soon as they have pressed one', async () => {
  const { input } = mountInput(InputDropDown, { ...fruit, multiple: true, modelValue: [1] })
  await useDevice().getDeviceInformation()
  for (const key of 'ban') await input.get('[role=combobox]').trigger('keydown', { key })
  await flushPromises()
  const page = new DOMWrapper(document.body)
  const search = page.get<HTMLInputElement>('[aria-label=Search]').element
  search.focus()
  // Dispatched by hand to look at the event afterwards. It has to be cancelable, or
  // defaultPrevented would stay false. Preventing the default of mousedown keeps the focus in the
  // search box.
  const press = new MouseEvent('mousedown', { bubbles: true, cancelable: true })
  page.get('[role=option]').element.dispatchEvent(press)
  expect(press.defaultPrevented).toBe(true)
  await page.get('[role=option]').trigger('click')
  // All three letters of ban are selected, so the next key replaces them and begins a new search.
  expect([search.selectionStart, search.selectionEnd]).toEqual([0, 3])
})

it('takes only what is named in full from what its host has cut off', async () => {
  // A list that is cut off may lack further matches, so a single fit for Ban proves nothing.
  // Banana is named in full and therefore counts.
  const { input, written } = mountInput(InputDropDown, { ...fruit, useCustomQueryHandler: true, isCutOff: true })
  await useDevice().getDeviceInformation()
  const field = input.get<HTMLElement>('[role=combobox]')
  for (const text of ['Ban', 'Banana']) {
    for (const key of [...text, 'Tab']) await field.trigger('keydown', { key })
    await flushPromises()
  }
  expect(written).toEqual([2])
})

it('takes only what is named in full from a list that the service has cut off, and searches for the rest', async () => {
  // The first read stops after 1 T-12 and T-7. Within that list, T-12 fits only asset 1, which is
  // the wrong one; asset 3 comes with the later read.
  const vehicles = ['1 T-12', 'T-7', 'T-12'].map((name, index) => ({ assetId: index + 1, name }))
  const read = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValueOnce(answer(vehicles.slice(0, 2)))
  read.mockResolvedValue(answer(vehicles.slice(2)))
  // The amount equals the two rows of the first answer, which is how the list shows that it may be
  // cut off.
  const operation = { amount: 2 }
  const resource = { service: 'assets', resource: 'assets', value: 'assetId', text: 'name', operation }
  const { input, written } = mountInput(InputDropDown, { title: 'Asset', resource })
  await useDevice().getDeviceInformation()
  await flushPromises()
  const field = input.get<HTMLElement>('[role=combobox]')
  for (const text of ['T-12', 'T-7']) {
    for (const key of [...text, 'Tab']) await field.trigger('keydown', { key })
    // Looked at before the flush, so that a hasty choice of asset 1 would be noticed.
    if (text === 'T-12') expect(written).toEqual([])
    await flushPromises()
  }
  // T-7 comes from the first list, where it is named in full; the later reads return T-12 only.
  expect(written).toEqual([3, 2])
})
