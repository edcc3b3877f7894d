/*
 * Runs the dashboards store on fake timers, with card definitions answered by a mock and settings
 * by a fixture. Tests sign in, load the boards, change something and move the clock on by a
 * second, so that the delayed save runs before the stored value is compared.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { signInWithSettings, storedValues } from '../userSetting.fixture'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useDashboards } from './dashboards'
import { useSecurity } from './security'

/**
 * The first card leaves out its size and the second has no permission, so one board covers both
 * the defaults and a card that stays unloaded.
 */
const stored = [
  {
    default: true,
    name: 'Default',
    cards: [
      { name: 'costs', x: 0, y: 0, title: 'My costs', parameters: { contentId: 3 } },
      { name: 'forbidden', x: 3, y: 0, w: 1, h: 1 },
    ],
    floats: [{ name: 'assets', x: 9, y: 9, w: 300, h: 200 }],
  },
]
const container = { rows: [] }

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  // 'forbidden' is left out here, which makes fetching its definition fail.
  useSecurity().permissions = ['costs', 'assets'].map((name) => ({ name, permissionTypeId: 3 }))
  // The place 5, 5 differs from the stored 0, 0 to show which one wins. No width is given, so
  // placedCard falls back to 3.
  vi.spyOn(ApiService, 'fetchCard').mockImplementation(async (name) =>
    answer({ name, title: `The ${name}`, container, x: 5, y: 5, h: 4 }),
  )
})

it('gives a new person one empty board and stores it a second later', async () => {
  const { create, update } = signInWithSettings()
  await useDashboards().fetchDashboards(false)
  // A start-up that failed at a later step is tried again.
  await useDashboards().fetchDashboards(false)
  expect(create.mock.calls[0][2]).toMatchObject({ key: 'dashboards', value: null, referencedEntityId: 7 })
  expect(useDashboards().activeDashboard?.name).toBe('Default')
  // The setting was created with null; the board itself waits for the delayed save.
  expect(update).not.toHaveBeenCalled()

  await vi.advanceTimersByTimeAsync(1000)
  expect(storedValues().dashboards).toEqual([{ default: true, name: 'Default', cards: [], floats: [] }])
})

it('loads the cards anew and keeps those that cannot be had', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  signInWithSettings({ dashboards: stored })
  const dashboards = useDashboards()
  await dashboards.fetchDashboards(false)
  // fetchDashboards doesn't wait for its cards. Moving the clock by zero lets their promises
  // settle.
  await vi.advanceTimersByTimeAsync(0)

  const [board] = dashboards.dashboards
  // The stored zeros win over the definition's 5, because only null and undefined fall through.
  // The height 4 comes from the definition.
  expect(board.cards).toMatchObject([{ name: 'costs', x: 0, y: 0, w: 3, h: 4, title: 'My costs', container }])

  const [card] = board.cards
  dashboards.updateCurrentDashboardCardParameters({ ...card, parameters: { contentId: 4, dataItem: { assetId: 4 } } })
  await vi.advanceTimersByTimeAsync(1000)
  const [saved] = storedValues().dashboards
  // Unloaded cards are written before the loaded ones, so 'forbidden' now comes first.
  expect(saved).toEqual({
    default: true,
    name: 'Default',
    cards: [stored[0].cards[1], { ...card, container: undefined, parameters: { contentId: 4 } }],
    floats: stored[0].floats,
  })
  // Searches the whole text, so a leftover at any depth would show.
  expect(JSON.stringify(saved)).not.toMatch(/container|dataItem/)
})

it.each([
  ['phone', true],
  ['desktop', false],
])('shows only what was opened here, and stores nothing of it, on a %s', async (_device, isMobile) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { update } = signInWithSettings({ dashboards: stored })
  const dashboards = useDashboards()
  await dashboards.fetchDashboards(isMobile)
  await vi.advanceTimersByTimeAsync(0)
  // The stored float stays with its board and is not opened as a window.
  expect(dashboards.floats).toEqual([])

  await dashboards.addFloatToCurrentDashboard({ name: 'assets', w: 300, h: 200 })
  // The float becomes active in a timeout of its own, which has to run first.
  await vi.advanceTimersByTimeAsync(0)
  expect(dashboards.activeFloat).toMatchObject({ name: 'assets', title: 'The assets', w: 300, h: 200 })
  dashboards.placeFloat(dashboards.floats[0], { x: 20, y: 20 })
  dashboards.removeFloatFromDashboard(dashboards.activeFloat)
  expect(dashboards.floats).toEqual([])
  await vi.advanceTimersByTimeAsync(1000)
  expect(update).not.toHaveBeenCalled()
})

it('stores a waiting change at sign-out', async () => {
  const { update } = signInWithSettings({ dashboards: stored })
  const dashboards = useDashboards()
  // Without cards both stay unloaded in their stored order, so the save gives back the stored
  // board unchanged.
  await dashboards.fetchDashboards(true)
  dashboards.addNewDashboard({ name: 'Second', cards: [], floats: [] })
  await dashboards.clearDashboards()
  expect(storedValues().dashboards).toEqual([...stored, { name: 'Second', cards: [], floats: [] }])

  // The flush at sign-out has already written the change; the timer must not write it again.
  await vi.advanceTimersByTimeAsync(1000)
  expect(update).toHaveBeenCalledOnce()
  expect(dashboards.dashboards).toEqual([])
})

it('tells when a float cannot be opened', async () => {
  signInWithSettings({ dashboards: stored })
  await useDashboards().fetchDashboards(true)

  // A board's card that fails is only logged, but here the person asked for it, so the caller gets
  // the error.
  await expect(useDashboards().addFloatToCurrentDashboard({ name: 'forbidden' })).rejects.toThrow('not allowed')
})
