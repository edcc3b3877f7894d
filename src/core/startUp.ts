import { ApiService } from './api/ApiService'
import { isForbidden } from './api/isRefusal'
import { readAhead } from './api/readAhead'
import { inBackground } from './lateness'
import { NoBaseCurrency, readBaseCurrency, useCurrency } from './stores/currency'
import { useDashboards } from './stores/dashboards'
import { useDataTypes } from './stores/dataTypes'
import { useDevice } from './stores/device'
import { useFieldTypes } from './stores/fieldTypes'
import { useMaintenance } from './stores/maintenance'
import { useMenu } from './stores/menu'
import { useNotifications } from './stores/notifications'
import { readSubscriptions } from './stores/notificationSubscriptions'
import { useRuleOperators } from './stores/ruleOperators'
import { useSettings } from './stores/settings'
import { readMappingsPage, useWorkflows } from './stores/workflows'
import { useTimeClock } from './stores/timeClock'
import { readCurrentUser, useUser } from './stores/user'

/** A card in a browser window of its own comes without the person's dashboards, which the first window shows. */
const isOpenedAlone = () => Boolean(window.opener)

/**
 * Whoever may not read such records can still do the rest of their work. Where there is no base currency, whoever can name
 * one must get in: until then, amounts bear no symbol.
 */
const ifPossible = (step: () => Promise<unknown>) => () =>
  step().catch((failure) => {
    if (!isForbidden(failure) && !(failure instanceof NoBaseCurrency)) throw failure
    console.error(failure)
  })

/** What people wait for, in this order: the dashboards and the menu read the person, the permissions and the settings. */
export const steps: (() => Promise<unknown>)[] = [
  () => useUser().fetchUser(),
  () => useSettings().fetchSettingTypes(),
  () => useMenu().fetchNavigationPermissions(),
  () => useSettings().fetchSettings(),
  () => useDashboards().fetchDashboards(useDevice().isMobile || isOpenedAlone()),
  () => useMenu().fetchNavigation(),
  ifPossible(() => useNotifications().fetchNotificationSubscriptions()),
  ifPossible(() => useWorkflows().fetchAllStates()),
  ifPossible(() => useFieldTypes().fetchFieldTypes()),
  ifPossible(() => useCurrency().fetchAndSetBaseCurrencyCode()),
]

/** What the steps will ask for. The questions don't depend on each other's answers, only what becomes of them does. */
export const beginReads = () =>
  readAhead(
    readCurrentUser,
    ApiService.fetchSettingTypes,
    ApiService.fetchNavigationPermissions,
    ApiService.fetchSettings,
    ApiService.fetchNavigation,
    readSubscriptions,
    () => readMappingsPage(1),
    () => useFieldTypes().readUnlessStored(),
    readBaseCurrency,
  )

/** What nobody has to wait for. */
const later = [
  () => useNotifications().startPollingForNotifications(),
  () => useRuleOperators().fetchRuleOperators(),
  () => useMaintenance().fetchComplaints(),
  () => useMaintenance().fetchPriorities(),
  () => useDataTypes().fetchDataTypes(),
]

async function arrives(fetch: () => unknown) {
  try {
    await inBackground(fetch)
    return true
  } catch (failure) {
    console.error(failure)
    return false
  }
}

/**
 * Resolves to whether all of it arrived. People look at the clock first. Browsers ask many servers six things at a
 * time: the rest waits for the first screen, and then comes one after the other, so that no later screen waits for it.
 */
export async function fetchTheRest(firstScreen: Promise<unknown>, isWanted: () => boolean) {
  const clock = arrives(() => useTimeClock().initializeTimeClock())
  await firstScreen
  let areAllThere = true
  for (const fetch of later) areAllThere = isWanted() && (await arrives(fetch)) && areAllThere
  return (await clock) && areAllThere
}
