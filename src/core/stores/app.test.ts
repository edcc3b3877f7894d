/*
 * Exercises the start-up that follows a sign-in, and the choice of the service's address. The
 * fetching actions of the other stores are replaced by fakes that note their names in `calls`, so
 * that order and extent of a start-up can be read from that list. The time clock stays open until
 * a test calls `timeClockReady`, which separates the moment when `init` resolves from the moment
 * when the app is ready. Pinia, the list and the fakes are set up anew before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { serve } from '../api/server.fixture'
import { useApp } from './app'
import { NoBaseCurrency, useCurrency } from './currency'
import { useDashboards } from './dashboards'
import { useDataTypes } from './dataTypes'
import { useFieldTypes } from './fieldTypes'
import { useMaintenance } from './maintenance'
import { useMenu } from './menu'
import { useNotifications } from './notifications'
import { useRuleOperators } from './ruleOperators'
import { useSettings } from './settings'
import { useWorkflows } from './workflows'
import { useTimeClock } from './timeClock'
import { useUser } from './user'

let calls: string[]
let timeClockReady: (() => void) | undefined

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Start-up also reads ahead through `ApiService`, past the fakes below, so those requests need
  // an answer, too.
  serve(() => ({ body: '' }))
  calls = []
  timeClockReady = undefined
  // Makes a fake action that notes its name and resolves to nothing. `fetchUser` and
  // `fetchSettings` have to resolve to a value and so get fakes of their own.
  const done = (name: string) => async () => void calls.push(name)
  vi.spyOn(useUser(), 'fetchUser').mockImplementation(async () => (calls.push('user'), {}))
  vi.spyOn(useSettings(), 'fetchSettingTypes').mockImplementation(done('setting types'))
  vi.spyOn(useMenu(), 'fetchNavigationPermissions').mockImplementation(done('navigation permissions'))
  vi.spyOn(useSettings(), 'fetchSettings').mockImplementation(async () => (calls.push('settings'), []))
  vi.spyOn(useDashboards(), 'fetchDashboards').mockImplementation(done('dashboards'))
  vi.spyOn(useMenu(), 'fetchNavigation').mockImplementation(done('navigation'))
  vi.spyOn(useNotifications(), 'fetchNotificationSubscriptions').mockImplementation(done('subscriptions'))
  vi.spyOn(useWorkflows(), 'fetchAllStates').mockImplementation(done('states'))
  vi.spyOn(useFieldTypes(), 'fetchFieldTypes').mockImplementation(done('field types'))
  vi.spyOn(useCurrency(), 'fetchAndSetBaseCurrencyCode').mockImplementation(done('currency'))

  vi.spyOn(useRuleOperators(), 'fetchRuleOperators').mockResolvedValue()
  vi.spyOn(useMaintenance(), 'fetchComplaints').mockResolvedValue()
  vi.spyOn(useMaintenance(), 'fetchPriorities').mockResolvedValue()
  vi.spyOn(useDataTypes(), 'fetchDataTypes').mockResolvedValue()
  vi.spyOn(useNotifications(), 'startPollingForNotifications').mockImplementation(() => {})
  // Keeps the function that resolves the promise; until it is called, `fetchTheRest` can't finish
  // and `appReady` stays false.
  vi.spyOn(useTimeClock(), 'initializeTimeClock').mockImplementation(
    () => new Promise((resolve) => (timeClockReady = resolve)),
  )
})
afterEach(() => localStorage.clear())

it('resolves after ten steps in their order, and is ready once the rest has arrived', async () => {
  const app = useApp()
  await app.init()
  expect(calls).toEqual([
    'user',
    'setting types',
    'navigation permissions',
    'settings',
    'dashboards',
    'navigation',
    'subscriptions',
    'states',
    'field types',
    'currency',
  ])
  // All ten steps are counted, yet the app isn't ready: the time clock is still waiting.
  expect(app).toMatchObject({ appInitStep: 10, appInitTotalSteps: 10, appReady: false })
  await vi.waitFor(() => expect(timeClockReady).toBeDefined())
  timeClockReady?.()
  // `finish` adds the eleventh count together with the status, once everything has arrived.
  await vi.waitFor(() => expect(app).toMatchObject({ appInitStep: 11, appReady: true }))
})

it('leaves the line to the first screen before it reads the rest', async () => {
  let answer = () => {}
  // Requests for assets hang until `answer` is called, like those of a slow first screen; others
  // are answered at once.
  serve(({ url }) => (url.includes('asset') ? new Promise((resolve) => (answer = () => resolve({}))) : {}))
  await useApp().init()
  const screen = ApiService.get('/assets/assets')
  // Real time has to pass here: the time clock starts in the background, and the complaints must
  // have had their chance to come too early.
  await new Promise((later) => setTimeout(later, 700))
  // People look for their time at once.
  expect(timeClockReady).toBeDefined()
  expect(useMaintenance().fetchComplaints).not.toHaveBeenCalled()
  answer()
  await screen
  await vi.waitFor(() => expect(useMaintenance().fetchComplaints).toHaveBeenCalled())
})

it('stops at a failed step, and counts from the start at the next sign-in', async () => {
  const app = useApp()
  vi.mocked(useSettings().fetchSettings).mockRejectedValueOnce(new Error('away'))
  await expect(app.init()).rejects.toThrow('away')
  // Settings are the fourth step, and a step counts after it has succeeded: 3 is left standing,
  // not 4.
  expect(app.appInitStep).toBe(3)
  expect(calls).toHaveLength(3)

  // Else nobody could get in to name one.
  vi.mocked(useCurrency().fetchAndSetBaseCurrencyCode).mockRejectedValueOnce(new NoBaseCurrency())
  // Whoever may not read these may do other work.
  vi.mocked(useWorkflows().fetchAllStates).mockRejectedValueOnce({ status: 403 })
  // The second run sets the counter back, else it would end at 13. The missing currency and the
  // refused states are logged by `ifPossible` and still count as steps.
  await app.init()
  expect(app.appInitStep).toBe(10)
})

it('goes no further once the person has signed out', async () => {
  const app = useApp()
  let arrive = () => {}
  vi.mocked(useUser().fetchUser).mockReturnValueOnce(new Promise((resolve) => (arrive = () => resolve({}))))
  // The expectation is attached before the sign-out, so that the rejection finds a handler.
  const startUp = expect(app.init()).rejects.toThrow('signed out')
  // `init` is still loading the start-up module at this point. `clear` raises the counter that it
  // compares afterwards, so it throws before the first step and `calls` stays empty.
  app.clear()
  arrive()
  await startUp
  expect(calls).toEqual([])
  expect(app.appInitStep).toBe(0)
})

it('gives up when a step is never answered', async () => {
  vi.useFakeTimers()
  // This promise never settles, so `inTime` alone can end the step; the fake clock lets its limit
  // pass without a real wait.
  vi.mocked(useSettings().fetchSettings).mockReturnValueOnce(new Promise(() => {}))
  const startUp = expect(useApp().init()).rejects.toThrow('The service does not answer.')
  await vi.advanceTimersByTimeAsync(60_000)
  await startUp
  vi.useRealTimers()
})

it('lets the person in though a later read fails', async () => {
  vi.mocked(useTimeClock().initializeTimeClock).mockRejectedValue(new Error('refused'))
  await useApp().init()
  // The failure comes after `init` has resolved, so the test has to wait for its entry in the log.
  // With one read failed, `finish` leaves the app not ready.
  await vi.waitFor(() => expect(console.error).toHaveBeenCalledWith(new Error('refused')))
  expect(useApp().appReady).toBe(false)
})

it('sends requests to the chosen address, also after a restart', async () => {
  // The base address belongs to `ApiService` and outlives a new Pinia, so the test notes it and
  // puts it back.
  const hosted = ApiService.getBaseUrl()
  expect(await useApp().getApiUrl()).toBeNull()
  expect(ApiService.getBaseUrl()).toBe(hosted)

  useApp().setApiUrl('https://stage.example/api')
  expect(ApiService.getBaseUrl()).toBe('https://stage.example/api')
  ApiService.setBaseUrl(hosted)
  // A new Pinia stands for the restart. With the base address put back as well, the chosen one can
  // come from storage alone.
  setActivePinia(createPinia())
  expect(await useApp().getApiUrl()).toBe('https://stage.example/api')
  expect(ApiService.getBaseUrl()).toBe('https://stage.example/api')
  ApiService.setBaseUrl(hosted)
})
