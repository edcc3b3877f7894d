/*
 * Runs the card screen behind a real router and checks what it shows for an address, what it does
 * to the toolbar and the history, and how it recovers when a card can't be read. Card definitions
 * come from a mocked fetchCard, and each view in them is drawn by one small component that reports
 * when it is set up. That count tells a screen that was kept from one that was built again, which
 * the text on the page can't show.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { createRouter, createWebHashHistory, RouterView } from 'vue-router'
import { toasts } from '../../core/messages'
import { cardAddress, connectRouter, navigate } from '../../core/navigation'
import { registerComponents } from '../../core/registry'
import { useCards } from '../../core/stores/cards'
import { useMenu } from '../../core/stores/menu'
import { useToolbar } from '../../core/stores/toolbar'
import { useUser } from '../../core/stores/user'
import Card from './Card.vue'

/**
 * Called once for each view instance that is set up, with the view's title.
 */
const made = vi.fn()
const Shown = defineComponent({
  props: { view: { type: Object, required: true }, parameters: { type: Object, default: undefined } },
  emits: ['title-updated', 'view-updated'],
  setup(props, { emit }) {
    made(props.view.title)
    // Plays a form that has just stored a new record and learned its id, 12.
    const store = () => emit('view-updated', { contentId: 12 })
    return () => h('button', { onClick: store }, `${props.view.title} ${props.parameters?.contentId ?? ''}`)
  },
})
registerComponents({ Shown: async () => ({ default: Shown }) })

const definition = (name: string) => ({
  name,
  title: `Title of ${name}`,
  container: { rows: [{ columns: [{ view: { name: 'shown', title: name } }] }] },
})

/**
 * Signing in comes first, so the history has an entry before the card. The router is connected
 * before the first address is opened, and mounting RouterView instead of the card lets a change of
 * route remove the screen.
 */
async function openPage(address: string) {
  const routes = [
    { path: '/login', component: defineComponent(() => () => 'log in') },
    { path: '/mobile/cards/:cardId?/:cardDetail(.*)?', component: Card, props: true },
    { path: '/mobile/help', component: defineComponent(() => () => 'help') },
  ]
  const router = createRouter({ history: createWebHashHistory(), routes })
  connectRouter(router)
  await router.push('/login')
  await router.push(address)
  const page = mount(RouterView, { global: { plugins: [router] } })
  await flushPromises()
  return { page, router }
}

// The spy belongs to the store of the new Pinia, so that has to be active first. The toasts are
// shared by all tests and are emptied in place, because the card code holds the same list.
beforeEach(() => {
  setActivePinia(createPinia())
  made.mockClear()
  toasts.length = 0
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(useCards(), 'fetchCard').mockImplementation(async (name) => {
    // The one card whose reading fails; any other name gets a definition.
    if (name === 'secret') throw new Error('secret not allowed')
    return definition(name)
  })
})

it('shows the card of the address, with its title and the way back from a record', async () => {
  const { page, router } = await openPage('/mobile/cards/assets-list')
  expect(page.text()).toBe('assets-list')
  expect(useToolbar()).toMatchObject({ title: 'Title of assets-list', backButtonIsVisible: false })

  // A null id stands for a record yet to be created, and such a screen offers the way back too.
  await router.push(cardAddress('asset-details', { contentId: null }))
  await flushPromises()
  expect(page.text()).toBe('asset-details')
  expect(useToolbar().backButtonIsVisible).toBe(true)

  // A figure leads to such a list.
  await router.push(cardAddress('assets-list', { operation: {} }))
  await flushPromises()
  expect(useToolbar().backButtonIsVisible).toBe(true)
})

it('begins anew when it is chosen while it shows', async () => {
  await openPage('/mobile/cards/assets-list')
  navigate.anew('assets-list')
  await flushPromises()
  // The address is the same before and after, so only a second setup proves that the screen began
  // anew.
  expect(made).toHaveBeenCalledTimes(2)
})

it('shows all views of a card that has several', async () => {
  const columns = ['Open', 'Late'].map((title) => ({ view: { name: 'shown', title } }))
  vi.mocked(useCards().fetchCard).mockResolvedValue({ ...definition('today'), container: { rows: [{ columns }] } })
  const { page } = await openPage('/mobile/cards/today')
  expect(page.findAll('button').map((one) => one.text())).toEqual(['Open', 'Late'])
})

// Somebody who is both driver and technician gets the driver's card, so the order of these checks
// matters. With neither role, the assets list comes first.
it.each([
  [{ isDriver: true, isTechnician: true }, 'my-assets'],
  [{ isTechnician: true }, 'my-tasks-list'],
  [{}, 'assets-list'],
])('begins with the card for %o', async (user, name) => {
  useUser().data = user
  const { page, router } = await openPage('/mobile/cards')
  expect(page.text()).toBe(name)

  // One step back reaches the login page, so the chosen card has to replace the bare address in
  // the history. Otherwise going back would land on that address and lead forward again.
  router.back()
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/login'))
})

it('begins with the first of the menu for somebody whose job begins with what they may not open', async () => {
  const entry = (name: string, section: string) => ({ name, title: name, section })
  // The assets list is not in this menu, so it can't be the first card. The admin entry is passed
  // over although it stands first.
  useMenu().navigation = [entry('codes', 'admin'), entry('work-orders-list', 'operations')]
  const { page } = await openPage('/mobile/cards')
  expect(page.text()).toBe('work-orders-list')
})

it('stays, with words, when the first card may not be opened', async () => {
  const { page, router } = await openPage('/mobile/cards/secret')
  // There is no earlier card to return to, so the explanation is on the page itself and no toast
  // appears.
  expect(toasts).toEqual([])
  expect(router.currentRoute.value.path).toBe('/mobile/cards/secret')
  expect(page.text()).toContain('ask an administrator')

  // The administrator has done so.
  vi.spyOn(useMenu(), 'fetchAnew').mockImplementation(async () => {
    useMenu().navigation = [{ name: 'assets-list', title: 'Assets', section: 'operations' }]
  })
  await page.get('.q-btn').trigger('click')
  await vi.waitFor(() => expect(page.text()).toBe('assets-list'))
})

it('goes back to the card that led to one that may not be opened, but never further', async () => {
  useMenu().navigation = [{ name: 'assets-list', title: 'Assets', section: 'operations' }]
  const { page, router } = await openPage('/mobile/cards/secret')
  await router.push('/mobile/cards/assets-list')
  await flushPromises()
  await router.push('/mobile/cards/secret')
  // The refused card was reached from the assets list, so the address returns there by itself.
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/mobile/cards/assets-list'))
  await flushPromises()
  expect(page.text()).toBe('assets-list')
  // Without a connection it could not be read again.
  expect(made).toHaveBeenCalledTimes(1)

  // Now the person goes back on purpose to the refused card that began the visit. No card comes
  // before it, so the message has to stay.
  router.back()
  await vi.waitFor(() => expect(page.text()).toContain("can't be opened"))
  // The assets list appears once, so returning to it took no second request, while the refused
  // card is asked for on each of its three visits.
  expect(vi.mocked(useCards().fetchCard).mock.calls.flat()).toEqual(['secret', 'assets-list', 'secret', 'secret'])
})

it('keeps the list of a row that is tapped without a connection, though its card is known', async () => {
  useMenu().navigation = [{ name: 'assets-list', title: 'Assets', section: 'operations' }]
  const { page, router } = await openPage('/mobile/cards/assets-list')
  // Only the next look at the connection says offline; later ones get the browser's own answer.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  await router.push(cardAddress('asset-details', { contentId: 1 }))
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/mobile/cards/assets-list'))
  await flushPromises()
  expect(toasts.map(({ text }) => text)).toEqual(['The service could not be reached. Please check your connection.'])
  expect(page.text()).toBe('assets-list')
  // The list was set up once and survived the failed move, so whatever it held on screen is still
  // there.
  expect(made).toHaveBeenCalledTimes(1)
})

it('tries again when asked to', async () => {
  useMenu().navigation = [{ name: 'assets-list', title: 'Assets', section: 'operations' }]
  // Fails once with a status from the service; the second request falls through to the definition
  // set up for all tests.
  vi.mocked(useCards().fetchCard).mockRejectedValueOnce({ status: 503 })
  const { page } = await openPage('/mobile/cards/assets-list')
  await page.get('.q-btn').trigger('click')
  await flushPromises()
  expect(page.text()).toBe('assets-list')
})

it('shows the newest address, whichever card arrives last', async () => {
  // Keeps the first card's answer back until the test releases it, so that it arrives after the
  // second card is already on screen.
  let answerSlowly = () => {}
  vi.mocked(useCards().fetchCard).mockImplementationOnce(
    (name) => new Promise((resolve) => (answerSlowly = () => resolve(definition(name)))),
  )
  const { page, router } = await openPage('/mobile/cards/slow')
  await router.push('/mobile/cards/quick')
  await flushPromises()
  answerSlowly()
  // Gives the late answer time to do harm before the text is checked.
  await flushPromises()
  expect(page.text()).toBe('quick')
})

it('leaves the toolbar to the screen that the person has gone to in the meantime', async () => {
  let answerSlowly = () => {}
  vi.mocked(useCards().fetchCard).mockImplementationOnce(
    (name) => new Promise((resolve) => (answerSlowly = () => resolve(definition(name)))),
  )
  const { router } = await openPage('/mobile/cards/slow')
  await router.push('/mobile/help')
  // The help page here is a bare text that sets no title, so the test does what a real screen
  // would.
  useToolbar().setToolbarTitle('Help')
  // The card screen is gone by now, yet its request still finishes; the title must not turn into
  // 'Title of slow'.
  answerSlowly()
  await flushPromises()
  expect(useToolbar().title).toBe('Help')
})

it('keeps the screen that has created a record, and puts the record into the address', async () => {
  // Opens the form for a new record, with a template to begin from.
  const { page, router } = await openPage(cardAddress('asset-details', { contentId: null, templateId: 3 }))
  await page.get('button').trigger('click')
  await flushPromises()
  // The id reaches the view through its parameters, while the single setup shows that the form was
  // not rebuilt and keeps its state.
  expect(page.text()).toBe('asset-details 12')
  expect(made).toHaveBeenCalledTimes(1)
  // The address now equals that of record 12 opened directly, so the template id is no longer part
  // of it.
  expect(router.currentRoute.value.path).toBe(cardAddress('asset-details', { contentId: 12 }))

  // The id is again 12 but the card is another, so keeping the screen must depend on more than the
  // id.
  await router.push(cardAddress('work-order-details', { contentId: 12 }))
  await flushPromises()
  expect(page.text()).toBe('work-order-details 12')
})
