import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { forgetAhead } from '../api/readAhead'
import { JSON_TYPE, serve } from '../api/server.fixture'
import { useCards } from './cards'
import { useSecurity } from './security'

const spyOnFetch = () =>
  vi.spyOn(ApiService, 'fetchCard').mockImplementation(async (name) => answer({ name, title: 'From the service' }))
let fetch: ReturnType<typeof spyOnFetch>

beforeEach(() => {
  setActivePinia(createPinia())
  fetch = spyOnFetch()
})

it('asks for a card once and gives everyone a copy of their own', async () => {
  useSecurity().permissions = [{ name: 'assets-list', permissionTypeId: 3 }]
  const first = await useCards().fetchCard('assets-list')
  first.title = 'Changed'
  const second = await useCards().fetchCard('assets-list')
  second.parameters = { contentId: 1 }

  expect(await useCards().fetchCard('assets-list')).toEqual({ name: 'assets-list', title: 'From the service' })
  expect(fetch).toHaveBeenCalledOnce()
})

it('refuses a card that no permission opens, even when somebody else has opened it before', async () => {
  useCards().saveCard({ name: 'assets-list', title: 'Assets' })

  await expect(useCards().fetchCard('assets-list')).rejects.toThrow('assets-list not allowed')
  await expect(useCards().fetchCard('navigation-settings')).resolves.toBeTruthy()
  await expect(useCards().fetchCard('import-wizard')).resolves.toBeTruthy()
})

it('asks for what a card shows along with it, once it has been open on this device', async () => {
  localStorage.clear()
  fetch.mockRestore()
  const view = { schema: 'asset', data: { service: 'assets', resource: 'assets' } }
  const card = { name: 'assets-list', title: 'Assets', container: { rows: [{ columns: [{ view }] }] } }
  let asked: string[] = []
  serve(({ url }) => {
    const [, name = ''] = /(card-[\w-]+|schema|entities)/.exec(url) ?? []
    asked.push(name)
    return { body: JSON.stringify(name.startsWith('card') ? card : []), headers: JSON_TYPE }
  })

  function start() {
    setActivePinia(createPinia())
    forgetAhead()
    useSecurity().permissions = [{ name: 'assets-list', permissionTypeId: 3 }]
    asked = []
  }
  async function openAfterStart() {
    start()
    const opening = useCards().fetchCard('assets-list')
    const atOnce = [...asked]
    await opening
    return [atOnce, asked]
  }
  expect(await openAfterStart()).toEqual([['card-assets-list'], ['card-assets-list', 'schema', 'entities']])
  const all = ['card-assets-list', 'schema', 'entities']
  expect(await openAfterStart()).toEqual([all, all])

  // On a device that doesn't know the card, a start asks for the rest as soon as that is there.
  localStorage.clear()
  start()
  useCards().expectCard('assets-list')
  await vi.waitFor(() => expect(asked).toEqual(all))
  await useCards().fetchCard('assets-list')
  expect(asked).toEqual(all)
})
