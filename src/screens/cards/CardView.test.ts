/*
 * Mounts CardView against spied ApiService calls and checks what a cell shows, which record it
 * asks for, and what it tells the content inside it. Small components registered by name serve as
 * content, so that one line of text reveals what reached them. Views, schemas and components all
 * arrive asynchronously, so the tests flush promises or poll before they look. Pinia and the toast
 * list are shared by whatever runs, so both start anew before each test.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { defineComponent, h, inject, reactive } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { type CardHost, cardHostKey } from '../../core/contexts'
import { answerQuestion, questions, toasts } from '../../core/messages'
import { registerComponents } from '../../core/registry'
import { useAuth } from '../../core/stores/auth'
import type { Entity } from '../../core/types'
import ContentDetails from '../details/ContentDetails.vue'
import { useGuardedSave } from '../saving/useGuardedSave'
import { usePassingContent } from '../saving/usePassingContent'
import CardView from './CardView.vue'

/**
 * Prints title, width and record key together, so one comparison covers all three. A missing value
 * leaves nothing in the text.
 */
const Tile = defineComponent({
  props: { view: { type: Object, required: true } },
  template: '<p>{{ view.title }} {{ view.width }} {{ view.parameters?.contentId }}</p>',
})
/**
 * Shows the card name that it gets by injection; the paragraph stays empty when the nearest host
 * has none.
 */
const Host = { setup: () => ({ host: inject(cardHostKey) }), template: '<p>{{ host?.cardName }}</p>' }
// The registry takes loaders that resolve to a module with a default export, as a dynamic import
// does. Views below ask for them in kebab case, too: "content-details" finds ContentDetails.
registerComponents({
  Tile: async () => ({ default: Tile }),
  Host: async () => ({ default: Host }),
  ContentDetails: async () => ({ default: ContentDetails }),
})

beforeEach(() => {
  setActivePinia(createPinia())
  // Emptied in place, because the array belongs to the messages module and an imported binding
  // can't be assigned.
  toasts.length = 0
})

/**
 * Props of a test come last and replace the defaults whole: a test that passes its own view gets
 * nothing of the tile.
 */
const show = async (props: object) => {
  const view = mount(CardView, { props: { view: { name: 'tile', definition: 'photo', width: '50%' }, ...props } })
  await flushPromises()
  return view
}

it('shows the stored view in the size of its cell, with the record of the chosen row', async () => {
  const data = { foreignKeyId: 'assetId' }
  // The stored width of 9px has to lose against the 50% of the cell. The foreignKeyId names the
  // field of the row that holds the key, so a row with assetId 7 gives contentId 7.
  vi.spyOn(ApiService, 'fetchView').mockResolvedValue(answer({ name: 'tile', title: 'Photo', width: '9px', data }))
  const view = await show({ parameters: { item: { assetId: 7 } } })
  expect(view.get('p').text()).toBe('Photo 50% 7')

  // Waits for the next rendering only, without flushing further promises, so another row must show
  // without a new round of loading.
  await view.setProps({ parameters: { item: { assetId: 8 } } })
  expect(view.get('p').text()).toBe('Photo 50% 8')
})

describe('a details screen beside a list', () => {
  const view = {
    name: 'content-details',
    schema: 'task',
    data: { service: 'maintenance', resource: 'tasks', foreignKeyId: 'taskId' },
  }
  const task = { entityId: 4, resource: 'tasks', primaryKey: 'taskId', friendlyName: 'Task' } as Entity
  const schema = { name: 'task', resource: 'tasks', properties: { notes: { title: 'Notes', inputType: 'InputText' } } }

  beforeEach(() => {
    // A fresh copy for each call, so that a screen that changes its schema can't affect the next
    // one.
    vi.spyOn(ApiService, 'fetchSchema').mockImplementation(async () => answer(structuredClone(schema)))
    vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([task]))
    vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer({ taskId: 0, editMetadata: [] }))
    // Puts the key into the notes, so that the input tells which record is open.
    vi.spyOn(ApiService, 'fetchEditItem').mockImplementation(async (_area, _resource, taskId) =>
      answer({ taskId, notes: `Notes of ${taskId}`, editMetadata: [] }),
    )
  })
  const notes = (screen: VueWrapper) => screen.get('input').element.value

  it('opens the record of the chosen row, and then that of another', async () => {
    const screen = await show({ view, parameters: { item: { taskId: 7 } } })
    // There is no input until schema and record have arrived. Until then the lookup throws, and
    // waitFor tries again.
    await vi.waitFor(() => expect(notes(screen)).toBe('Notes of 7'))
    await screen.setProps({ parameters: { item: { taskId: 8 } } })
    await vi.waitFor(() => expect(notes(screen)).toBe('Notes of 8'))
    // Takes the third argument of each call, the key: one read for each chosen row, in that order.
    expect(vi.mocked(ApiService.fetchEditItem).mock.calls.map(([, , id]) => id)).toEqual([7, 8])
    expect(ApiService.fetchNewItem).not.toHaveBeenCalled()
  })

  // The three cases differ in how the key is missing. Without a row there is nothing to go by, a
  // row with a null key has no such record, and only an explicit contentId of null asks for a new
  // one. The last column is the number of calls to fetchNewItem.
  it.each([
    ['no row is chosen', {}, 'Choose a row', 0],
    ['the row has no such record', { item: { taskId: null } }, 'nothing more to show', 0],
    ['someone adds one', { contentId: null }, 'Notes', 1],
  ])('begins a new record only on request: %s', async (_, parameters, text, reads) => {
    const screen = await show({ view, parameters })
    await vi.waitFor(() => expect(screen.text()).toContain(text))
    expect(ApiService.fetchNewItem).toHaveBeenCalledTimes(reads)
  })
})

it('shows a stored view without data as it is', async () => {
  vi.spyOn(ApiService, 'fetchView').mockResolvedValue(answer({ name: 'tile', title: 'Note' }))
  const view = await show({ parameters: { item: { assetId: 7 } } })
  // A row is chosen here, but without a foreignKeyId no key is taken from it, so the text ends
  // after the width.
  expect(view.get('p').text()).toBe('Note 50%')
  expect(toasts).toEqual([])
})

it('says when the stored view cannot be had, and lifts its cover', async () => {
  vi.spyOn(ApiService, 'fetchView').mockRejectedValue({ status: 500, data: { friendlyMessage: 'Out of order' } })
  const view = await show({})
  expect(toasts.map(({ text }) => text)).toEqual(['Out of order'])
  // The loading text has to go after a failure as well, or the cell would seem to wait forever.
  expect(view.text()).not.toContain('Loading')
})

it('keeps the card around it from what its cell shows', async () => {
  const provide = { [cardHostKey]: { cardName: 'asset-summary' } }
  const view = mount(CardView, { props: { view: { name: 'host' } }, global: { provide } })
  await flushPromises()
  // The card outside is called "asset-summary", yet the content finds no name: CardView provides a
  // host of its own in between.
  expect(view.get('p').text()).toBe('')
})

it('lets what its cell shows know that their window outlives the page behind it', async () => {
  let host: CardHost | undefined
  // A functional component may inject while it renders. The comma expression stores the host for
  // the test and then returns the element.
  registerComponents({ Inner: async () => ({ default: () => ((host = inject(cardHostKey)), h('p')) }) })
  const provide = { [cardHostKey]: { outlivesPage: true } }
  mount(CardView, { props: { view: { name: 'Inner' } }, global: { provide } })
  await flushPromises()
  // The cell adds isCell itself, while outlivesPage has to be passed on from the host outside.
  expect(host).toMatchObject({ isCell: true, outlivesPage: true })
})

it('asks whoever has typed in a cell beside a list before the next record takes its place', async () => {
  setActivePinia(createPinia())
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  // Reactive, so that the later change to the notes can be noticed by what guards the form.
  const item = reactive({ notes: '' })
  const Note = defineComponent(() => {
    const { guarded } = useGuardedSave({ name: () => 'Note', item: () => item, isValid: () => true, save: () => {} })
    return () => h('form', guarded)
  })
  registerComponents({ Note: async () => ({ default: Note }) })
  // Replaced during the setup of Place, which has to surround the CardView so that the guarded
  // form inside can report to it.
  let mayLeave = async () => true
  const Place = defineComponent(() => {
    mayLeave = usePassingContent().mayLeave
    return () => h(CardView, { view: { name: 'Note' } })
  })
  const host = mount(Place)
  await flushPromises()

  // A key press that changes no value must not lead to a question.
  await host.get('form').trigger('keydown')
  expect(await mayLeave()).toBe(true)
  item.notes = 'Squeaks'
  // Not awaited yet: the promise stays open until the question is answered, so waiting here would
  // hang the test.
  const leaving = mayLeave()
  await flushPromises()
  expect(questions).toHaveLength(1)
  // Declining means staying, so mayLeave resolves to false.
  answerQuestion(false)
  expect(await leaving).toBe(false)
})
