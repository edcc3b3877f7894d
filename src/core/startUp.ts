import { useCurrency } from './stores/currency'
import { useDashboards } from './stores/dashboards'
import { useDataTypes } from './stores/dataTypes'
import { useDevice } from './stores/device'
import { useFieldTypes } from './stores/fieldTypes'
import { useMaintenance } from './stores/maintenance'
import { useNavigation } from './stores/navigation'
import { useNotifications } from './stores/notifications'
import { useRuleOperators } from './stores/ruleOperators'
import { useSettings } from './stores/settings'
import { useState } from './stores/state'
import { useTimeClock } from './stores/timeClock'
import { useUser } from './stores/user'

/** A card in a browser window of its own comes without the person's dashboards, which the first window shows. */
const isOpenedAlone = () => Boolean(window.opener)

/** Each waited for, in this order: the dashboards and the menu read the person, the permissions and the settings. */
export const steps = [
  () => useUser().fetchUser(),
  () => useSettings().fetchSettingTypes(),
  () => useNavigation().fetchNavigationPermissions(),
  () => useSettings().fetchSettings(),
  () => useDashboards().fetchDashboards(useDevice().isMobile || isOpenedAlone()),
  () => useNavigation().fetchNavigation(),
  () => useNotifications().fetchNotificationSubscriptions(),
  () => useState().fetchAllStates(),
  () => useFieldTypes().fetchFieldTypes(),
  () => useCurrency().fetchAndSetBaseCurrencyCode(),
]

/** Nobody has to wait for these. */
const later = [
  () => useRuleOperators().fetchRuleOperators(),
  () => useMaintenance().fetchComplaints(),
  () => useMaintenance().fetchPriorities(),
  () => useDataTypes().fetchDataTypes(),
  () => useTimeClock().initializeTimeClock(),
  () => useNotifications().startPollingForNotifications(),
]

/** Resolves to whether all of it arrived. */
export async function fetchTheRest() {
  const results = await Promise.all(
    later.map(async (fetch) => {
      try {
        await fetch()
        return true
      } catch (failure) {
        console.error(failure)
        return false
      }
    }),
  )
  return results.every(Boolean)
}
