/*
 * Mounts `FormCard` with a save that stays pending until the test ends it, and checks what is
 * stored, what is said and whether the card leads back. `open` gives the card and a `press` for
 * its first foot button; `finish` then lets the save succeed. `navigate.back` is mocked, so the
 * card is still there after it has led back, and can be pressed again.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { type CardHost, cardHostKey } from '../../core/contexts'
import { toasts, Warning } from '../../core/messages'
import { navigate } from '../../core/navigation'
import ContentForm from '../form/ContentForm.vue'
import { useOwnSave } from './useOwnSave'
import FormCard from './FormCard.vue'

/**
 * Holds the resolver of the latest save, so it may be called only once that save has begun. Before
 * the first one it does nothing.
 */
let finish = () => {}
const save = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))

function open(slots = {}, more = {}) {
  const props = { title: 'Part', item: { quantity: 1 }, failed: false, isValid: true, save, ...more }
  const card = mount(FormCard, { props, slots })
  // The first button is Save in a plain card, but the one that takes changes back where `undo` is
  // given. Tests with both reach Save by its class `main`.
  const press = async () => {
    await card.get('.foot-bar button').trigger('click')
    await flushPromises()
  }
  return { card, press }
}

beforeEach(() => {
  setActivePinia(createPinia())
  // Clears the calls only: the implementation that sets `finish` has to stay.
  save.mockClear()
  vi.spyOn(navigate, 'back').mockClear().mockReturnValue()
})

it('stores once and goes back once, also when Save is pressed again on the way back', async () => {
  const { press } = open()
  await press()
  // Pressed while the first save is pending, and below once more after it is done: neither may
  // store again.
  await press()
  finish()
  await flushPromises()
  await press()
  expect(save).toHaveBeenCalledTimes(1)
  expect(navigate.back).toHaveBeenCalledTimes(1)
})

it('stays open where people go on, and takes back what they have typed', async () => {
  const undo = vi.fn()
  const { card, press } = open({}, { staysOpen: true, undo })
  await press()
  expect(undo).toHaveBeenCalledTimes(1)
  const saveOnce = async () => {
    await card.get('.foot-bar .main').trigger('click')
    // Lets the click get as far as `save`, or `finish` would still belong to the save before.
    await flushPromises()
    finish()
    await flushPromises()
  }
  await saveOnce()
  await saveOnce()
  expect(save).toHaveBeenCalledTimes(2)
  expect(navigate.back).not.toHaveBeenCalled()
})

it('brings back what is stored, also while a field still has the focus', async () => {
  const item = reactive({ notes: 'Rear axle' })
  const schema = { name: 'part', properties: { notes: { title: 'Notes', inputType: 'InputText' } } }
  const undo = () => (item.notes = 'Rear axle')
  const props = { title: 'Part', item, failed: false, isValid: true, save, undo }
  const slots = { default: () => h(ContentForm, { item, schema }) }
  // An element takes the focus only when it is in the document, hence `attachTo`, and the
  // `unmount` at the end that takes it out again.
  const card = mount(FormCard, { props, slots, attachTo: document.body })
  const field = await vi.waitFor(() => card.get('input'))
  field.element.focus()
  field.element.value = 'Front'
  await field.trigger('input')
  // A tap leaves the focus where it is.
  await card.get('.foot-bar button').trigger('click')
  await flushPromises()
  expect(item.notes).toBe('Rear axle')
  card.unmount()
})

it('says what stands in the way by now', async () => {
  const { card, press } = open({}, { isValid: false, refusal: new Warning('Choose a site') })
  // The refusal changes after mounting, so one remembered from the start would show the wrong
  // text.
  await card.setProps({ refusal: new Warning('Enter a name') })
  await press()
  expect(toasts.at(-1)).toMatchObject({ text: 'Enter a name' })
  expect(save).not.toHaveBeenCalled()
})

it('stores the editors inside it first, and stays open with one that is not saved', async () => {
  const saveInside = vi.fn().mockRejectedValueOnce('The books are closed').mockResolvedValueOnce(undefined)
  const Editor = defineComponent(() => {
    // Counts as changed before the first save and after the rejected one, and as stored once the
    // last call has fulfilled. So the second press tries the editor again, and only then reaches
    // the card's own `save`.
    const hasChanges = () => saveInside.mock.settledResults.at(-1)?.type !== 'fulfilled'
    useOwnSave({ name: () => 'The reading', isValid: () => true, hasChanges, save: saveInside })
    return () => h('p')
  })
  const { press } = open({ default: () => h(Editor) })
  await press()
  expect(toasts).toMatchObject([{ text: 'The reading:', reasons: ['The books are closed'] }])
  expect(save).not.toHaveBeenCalled()
  await press()
  finish()
  await flushPromises()
  expect(saveInside).toHaveBeenCalledTimes(2)
  expect(navigate.back).toHaveBeenCalledTimes(1)
})

it('offers no Save to whoever may only read, and locks the forms inside', async () => {
  const schema = { name: 'part', properties: { notes: { title: 'Notes', inputType: 'InputText' } } }
  const { card } = open({ default: () => h(ContentForm, { item: { notes: 'Rear axle' }, schema }) }, { readonly: true })
  // Waits until the form is drawn, since the search for inputs below would also find none in an
  // empty card.
  await vi.waitFor(() => expect(card.get('textarea').element).toMatchObject({ value: 'Rear axle', readOnly: true }))
  expect(card.findAll('input, .foot-bar button')).toEqual([])
})

it('leads nowhere once the person has gone elsewhere', async () => {
  const { card, press } = open()
  await press()
  // The save is still pending here and succeeds only after the card is gone.
  card.unmount()
  finish()
  await flushPromises()
  expect(navigate.back).not.toHaveBeenCalled()
})

it('stays beside a list: after each Save for the next one, and after Delete for the list to go on', async () => {
  const remove = vi.fn(async () => true)
  // This save resolves at once, so no `finish` is needed.
  const props = { title: 'Part', item: { quantity: 1 }, failed: false, isValid: true, save: async () => {}, remove }
  const open = (host: CardHost) => mount(FormCard, { props, global: { provide: { [cardHostKey]: host } } })
  const press = async (card: ReturnType<typeof open>, name: string) => {
    const command = card.findAll('.foot-bar button').find((button) => button.text().includes(name))
    await command?.trigger('click')
    await flushPromises()
  }
  const cell = open({ isCell: true })
  await press(cell, 'Save')
  await press(cell, 'Delete')
  expect(navigate.back).not.toHaveBeenCalled()

  const page = open({ cardName: 'part' })
  // Holds for one call: the first Delete answers false and must not lead back, the second answers
  // true and does.
  remove.mockResolvedValueOnce(false)
  await press(page, 'Delete')
  expect(navigate.back).not.toHaveBeenCalled()
  await press(page, 'Delete')
  expect(navigate.back).toHaveBeenCalledTimes(1)
})
