/*
 * Checks how cards get their addresses, how parameters are read back, and how navigation behaves
 * while an address is being replaced or a question is open. Some tests run a real router on a
 * memory history, others count calls on stubs. `connectRouter` swaps a module-wide router, so each
 * test connects its own before it navigates.
 */
import { expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { answerQuestion, messages } from './messages'
import { askOnTheWay, cardAddress, connectRouter, navigate, readCardText } from './navigation'

const page = { template: '<i />' }

// Empty parameters still get a segment, the Base64 of "{}"; null and undefined leave it off.
it.each([
  ['assets-list', undefined, '/mobile/cards/assets-list'],
  ['work-order-details', { contentId: 12 }, '/mobile/cards/work-order-details/eyJjb250ZW50SWQiOjEyfQ=='],
  ['work-order-details', {}, '/mobile/cards/work-order-details/e30='],
  ['a/b?c', null, '/mobile/cards/a%2Fb%3Fc'],
])('writes the address of %s with %j', (name, parameters, address) => {
  expect(cardAddress(name, parameters)).toBe(address)
})

it('keeps parameters whole through the router, whatever letters they hold', async () => {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: page },
      { path: '/mobile/cards/:cardId?/:cardDetail(.*)?', component: page },
    ],
  })
  connectRouter(router)
  // The rows of "?" and ">" put "/" and "+" into the Base64 text.
  const parameters = { dataItem: { name: 'Żuraw “Łódź” 🚜 é', note: '????? >>>>>' } }
  // The slash in the name is encoded, so the parameters start at index 4; joining restores any "/"
  // in the Base64.
  const text = cardAddress('assets/x', parameters).split('/').slice(4).join('/')
  expect(text).toMatch(/\/.*\+|\+.*\//)

  await navigate.to('assets/x', parameters)
  // `to` settles without waiting for the push, so the route has to be polled.
  await vi.waitFor(() => expect(router.currentRoute.value.params.cardId).toBe('assets/x'))
  expect(readCardText(String(router.currentRoute.value.params.cardDetail))).toEqual(parameters)
})

it('tells whether the person has got to a card', async () => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:path(.*)', component: page }] })
  connectRouter(router)
  // The second push overtakes the first, which then resolves with a cancellation and counts as
  // false.
  expect(await Promise.all([navigate.visit('assets'), navigate.visit('parts')])).toEqual([false, true])
  // They are there already.
  expect(await navigate.visit('parts')).toBe(true)
  router.beforeEach(() => false)
  expect(await navigate.visit('assets')).toBe(false)
})

it('opens a card on top of one whose address is still being replaced', async () => {
  const routes = [{ path: '/:path(.*)', component: page }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  connectRouter(router)
  await router.push('/mobile/cards/work-order-details/e30=')

  navigate.replace('work-order-details', { contentId: 12 })
  // `to` waits for the replacement; pushing at once would cancel it, and going back would lead to
  // the old "e30=" address.
  await navigate.to('tasks')
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/mobile/cards/tasks'))

  router.back()
  await vi.waitFor(() =>
    expect(router.currentRoute.value.path).toBe(cardAddress('work-order-details', { contentId: 12 })),
  )
})

it('asks the router for nothing when the parameters cannot be written', async () => {
  const router = { push: vi.fn(), replace: vi.fn(), back: vi.fn() }
  connectRouter(router)
  const dataItem: Record<string, unknown> = {}
  // JSON can't hold a cycle, so writing the address throws before the router is reached: the async
  // `to` rejects, `replace` throws at once.
  dataItem.itself = dataItem

  await expect(navigate.to('assets-list', { dataItem })).rejects.toThrow()
  expect(() => navigate.replace('assets-list', { dataItem })).toThrow()
  expect(router.push).not.toHaveBeenCalled()
  expect(router.replace).not.toHaveBeenCalled()
})

// The first fails in `atob`, the second in `JSON.parse`; the rest parse, but to no plain object.
it.each(['%%%', btoa('{"contentId":'), btoa('12'), btoa('[1]'), btoa('null')])('logs and passes over %s', (text) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})

  expect(readCardText(text)).toBeUndefined()
  expect(log).toHaveBeenCalledOnce()
})

it('lets whoever is asked on the way elsewhere go there, once their screen is done', async () => {
  const router = { push: vi.fn(), replace: vi.fn(), back: vi.fn() }
  connectRouter(router)
  const answer = askOnTheWay(messages.showConfirm('It is still on its way to the service.'))
  // With a question open, `back` answers it with true instead of moving through the history.
  navigate.back()
  expect(await answer).toBe(true)
  expect(router.back).not.toHaveBeenCalled()
  expect(router.replace).not.toHaveBeenCalled()
})

it('gives no other address to a screen that the person is leaving', async () => {
  const router = { push: vi.fn(), replace: vi.fn(async () => {}), back: vi.fn() }
  connectRouter(router)
  // Calls add up over both rounds: leaving keeps the count at 0, then staying brings it to 1.
  for (const isLeaving of [true, false]) {
    const answer = askOnTheWay(messages.showConfirm('It is still on its way to the service.'))
    navigate.replace('work-order-details', { contentId: 12 })
    answerQuestion(isLeaving)
    await answer
    await vi.waitFor(() => expect(router.replace).toHaveBeenCalledTimes(isLeaving ? 0 : 1))
  }
})
