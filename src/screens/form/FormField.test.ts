/*
 * Mounts a single field with the real controls and checks when it shows a fault and what it
 * stores. The field gets its form and, in most tests, its host from provided contexts, which the
 * tests fill by hand: `validationErrors` is preset, since nothing validates here. `unfinished` is
 * the other way round: the field puts its name there while its entry can't be saved, and takes it
 * out when the entry is complete. A fault can thus keep a record from being saved before any
 * message is shown.
 */
import { DOMWrapper, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { formHostKey, formKey } from '../../core/contexts'
import { useDevice } from '../../core/stores/device'
import { formInputs } from '../../inputs/formInputs'
import InputDropDown from '../../inputs/InputDropDown.vue'
import FormField from './FormField.vue'

// The list stands outside the field on the page, so moving into its search box leaves the field as
// far as the document is concerned. That must not count as leaving, or the person would read
// "Required" while choosing.
it('does not complain while somebody is in its list, but once the focus goes elsewhere', async () => {
  setActivePinia(createPinia())
  await useDevice().getDeviceInformation()
  const property = { title: 'Fruit', data: [{ id: 1, name: 'Apple' }], valueName: 'id', displayValueName: 'name' }
  const field = mount(FormField, {
    attachTo: document.body,
    props: { field: 'fruit', control: InputDropDown, property, required: true, readonly: false, item: {} },
    global: {
      provide: {
        [formKey]: { isNew: true, validationErrors: { fruit: ['Required'] }, unfinished: new Set() },
        [formHostKey]: { refusedSaves: 0, waitFor: () => {} },
      },
    },
  })
  await flushPromises()
  const box = field.get<HTMLElement>('[role=combobox]')
  const faults = () => field.findAll('.error-message').length

  box.element.focus()
  await box.trigger('click')
  // Looked up from the body, because the search box isn't inside the mounted field.
  const search = new DOMWrapper(document.body).get<HTMLElement>('[aria-label=Search]')
  search.element.focus()
  await flushPromises()
  expect(faults()).toBe(0)

  await search.trigger('keydown', { key: 'Tab' })
  await flushPromises()
  expect(faults()).toBe(0)
  // `blur()` acts only on the element that has the focus, so this step also relies on the Tab key
  // having led back to the box.
  box.element.blur()
  await flushPromises()
  expect(faults()).toBe(1)
})

/**
 * A place outside of any field, for the cases below to go to.
 */
const elsewhere = document.body.appendChild(document.createElement('input'))
// Three ways of being done with a field. The first sends `keyup`, since the release of the Tab key
// reaches the element that the focus has moved to.
it.each([
  ['the Tab key leads elsewhere', () => elsewhere.dispatchEvent(new KeyboardEvent('keyup', { key: 'Tab' }))],
  ['something else is pressed', () => elsewhere.click()],
  ['Save is refused', (host: { refusedSaves: number }) => host.refusedSaves++],
])('refuses half a code at once, but does not complain of it before %s', async (_, goOn) => {
  setActivePinia(createPinia())
  await useDevice().getDeviceInformation()
  // The part of the resource before `codeconfigs` names the keys of the answer: `component` gives
  // `componentCodeId` and `componentCode`. Each level thus offers a single choice, with the id 1.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => {
    const level = resource.replace('codeconfigs', '')
    return answer([{ [`${level}CodeId`]: 1, [`${level}Code`]: { code: 'A', description: level } }])
  })
  const host = reactive({ refusedSaves: 0, waitFor: () => {}, faulty: new Set() })
  const unfinished = new Set<string>()
  // The form isn't new and already holds a fault, so it is the half-chosen code alone that keeps
  // the message back.
  const form = reactive({ isNew: false, validationErrors: { code: ['Required'] } as object | null, unfinished })
  const item = reactive({ code: null })
  const field = mount(FormField, {
    attachTo: document.body,
    props: { field: 'code', control: formInputs.InputNineDigit, property: {}, required: true, readonly: false, item },
    global: { provide: { [formKey]: form, [formHostKey]: host } },
  })
  await flushPromises()
  const page = new DOMWrapper(document.body)
  /** From the list, which stands elsewhere on the page. */
  async function choose(level: number) {
    // The control has one box per level of the code, in order from 0.
    const box = field.findAll('[role=combobox]')[level]
    await box.trigger('click')
    page.get<HTMLElement>('[aria-label=Search]').element.focus()
    // The arrow key goes to the only option and Enter takes it; the wait afterwards makes sure
    // that the list is closed before the next level is opened.
    for (const key of ['ArrowDown', 'Enter']) await page.get('[aria-label=Search]').trigger('keydown', { key })
    await vi.waitFor(() => expect(box.attributes('aria-expanded')).toBe('false'))
  }
  const faults = () => field.findAll('.error-message').map((one) => one.text())

  // After one and after two levels the entry is already marked as unfinished, though nothing is
  // said about it yet.
  for (const level of [0, 1]) {
    await choose(level)
    expect([faults(), [...unfinished]]).toEqual([[], ['code']])
  }
  goOn(host)
  await flushPromises()
  expect(faults()).toEqual(['Required', expect.stringContaining('Choose the Component, too')])

  // Done by hand, as a form would drop the fault once the code is there. The third level then
  // completes the entry, and the id 1 is stored.
  form.validationErrors = null
  await choose(2)
  expect([faults(), [...unfinished], item.code]).toEqual([[], [], 1])
})

// The list of parts is filtered by `partStoreId`, which the record doesn't have yet. Until it
// does, nothing can be chosen here, so the field gives a hint instead of a fault.
it('says what must be chosen first, and finds no fault until then, unless nothing else keeps a Save back', async () => {
  setActivePinia(createPinia())
  const filter = { logic: 'and', filters: [{ field: 'partStoreId', operator: 'eq', sourceValue: 'partStoreId' }] }
  const resource = { service: 'inventory', resource: 'parts', value: 'partId', text: 'name', operation: { filter } }
  const form = reactive({
    isNew: false,
    validationErrors: { partId: ['Required'], partStoreId: ['Required'] } as Record<string, string[]>,
    unfinished: new Set(),
    titleOf: () => 'Storeroom',
  })
  const host = reactive({ refusedSaves: 0, waitFor: () => {}, faulty: new Set() })
  const property = { title: 'Part', resource }
  const field = mount(FormField, {
    props: { field: 'partId', control: InputDropDown, property, required: true, readonly: false, item: {} },
    global: { provide: { [formKey]: form, [formHostKey]: host } },
  })
  await flushPromises()
  expect(field.text()).toBe('PartChoose the Storeroom first')
  // Even a refused Save brings no "Required" here, because the fault of the storeroom already
  // accounts for the refusal.
  host.refusedSaves++
  await flushPromises()
  expect(field.text()).not.toContain('Required')
  // Now the part has the only fault. Were it kept quiet, nobody could tell why the Save is
  // refused.
  form.validationErrors = { partId: ['Required'] }
  await flushPromises()
  expect(field.text()).toContain('Required')
})

// The columns are the control, its property, a wrong entry with its message, and a right entry
// with what is stored. Letters are raised to capitals where the pattern asks for them, so "7bw-44"
// is faulted for the "-" alone. A percentage is checked as it is typed but stored as a fraction:
// 150 exceeds 100, and 50 becomes 0.5. Hours may be decimal: 1.5 becomes 1:30.
it.each<[string, object, string, string, string, unknown]>([
  ['InputText', { allowedRegExp: '/^[A-Z0-9]*$/' }, '7bw-44', 'Must not contain "-"', '7bw44', '7BW44'],
  ['InputText', { allowedRegExp: '^[A-Z]{3}$' }, 'abcd', 'Not in the form that is asked for', 'abc', 'ABC'],
  ['InputNumber', { format: 'p', max: 100 }, '150', 'Must not be greater than 100', '50', 0.5],
  ['InputHoursMinutes', {}, '24', 'Must be less than 24 hours', '23', '23:00'],
  ['InputHoursMinutes', {}, '-2', 'Must be hours and minutes', '1.5', '1:30'],
])(
  '%s with %o says what is wrong with %s, and keeps it from being saved',
  async (name, property, wrong, message, right, stored) => {
    setActivePinia(createPinia())
    const unfinished = new Set<string>()
    const item = reactive({ entry: null })
    // No host is provided here: the field has to work without one.
    const field = mount(FormField, {
      props: { field: 'entry', control: formInputs[name], property, required: false, readonly: false, item },
      global: { provide: { [formKey]: { isNew: false, validationErrors: null, unfinished } } },
    })
    // Types and then leaves the field, as the message is expected only after that.
    const enter = async (text: string) => {
      await field.get('input').setValue(text)
      await field.get('input').trigger('focusout')
      return field.findAll('.error-message').map((one) => one.text())
    }
    expect(await enter(wrong)).toEqual([message])
    expect([...unfinished]).toEqual(['entry'])
    // The right entry goes into the same field after the wrong one, so both the message and the
    // mark in `unfinished` have to be cleared again.
    expect(await enter(right)).toEqual([])
    expect([...unfinished]).toEqual([])
    expect(item.entry).toBe(stored)
  },
)
