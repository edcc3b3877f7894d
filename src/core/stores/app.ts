import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { ApiService } from '../api/ApiService'
import { CookieStorage } from '../browser/storage'
import { useCurrency } from './currency'
import { useDashboards } from './dashboards'
import { useDataTypes } from './dataTypes'
import { useDevice } from './device'
import { useFieldTypes } from './fieldTypes'
import { useKeyboardEvents } from './keyboardEvents'
import { useMaintenance } from './maintenance'
import { useNavigation } from './navigation'
import { useNotifications } from './notifications'
import { useRuleOperators } from './ruleOperators'
import { useSettings } from './settings'
import { useState } from './state'
import { useTimeClock } from './timeClock'
import { useUser } from './user'

/** How long a step may take, in milliseconds: a service that never answers must keep nobody waiting for ever. */
const PATIENCE = 60_000

/** A card in a browser window of its own comes without the person's dashboards, which the first window shows. */
const isOpenedAlone = () => Boolean(window.opener)

/** Each waited for, in this order: the dashboards and the menu read the person, the permissions and the settings. */
const steps = [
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

export const useApp = defineStore('app', () => {
  const status = ref<'loading' | 'ready'>('loading')
  const appReady = computed(() => status.value === 'ready')
  const appInitStep = ref(0)
  const appInitTotalSteps = ref(steps.length)
  const apiUrl = ref(ApiService.getBaseUrl())
  /** A component to print, or the failure to make one. */
  const printEvent = shallowRef<object | null>(null)
  let startUp = 0

  /** Called after each sign-in. */
  async function init() {
    const thisStartUp = ++startUp
    status.value = 'loading'
    appInitStep.value = 0
    useKeyboardEvents().init()
    try {
      for (const step of steps) {
        await inTime(step())
        // The rest would be read for the next person, whose own start-up counts the steps anew.
        if (thisStartUp !== startUp) throw new Error('The person has signed out meanwhile.')
        appInitStep.value++
      }
    } catch (failure) {
      console.error(failure)
      throw failure
    }
    void fetchTheRest().then((complete) => {
      if (!complete || thisStartUp !== startUp) return
      status.value = 'ready'
      // One past the total, which counts only what people wait for.
      appInitStep.value++
    })
  }

  /** Part of signing out: no screen may open before the data of the next person is there. */
  function clear() {
    startUp++
    status.value = 'loading'
    appInitStep.value = 0
    printEvent.value = null
  }

  function setApiUrl(address: string) {
    CookieStorage.set('ApiBaseUrl', address)
    apiUrl.value = address
    ApiService.setBaseUrl(address)
  }

  /** Applies the address that the person has chosen on this device, if any. */
  async function getApiUrl() {
    const address = CookieStorage.get('ApiBaseUrl')
    if (address) setApiUrl(address)
    return address
  }

  function print(component: object | null) {
    printEvent.value = component
  }

  function printError(error: unknown) {
    console.error(error)
    printEvent.value = { error }
  }

  return {
    status,
    appReady,
    appInitStep,
    appInitTotalSteps,
    apiUrl,
    printEvent,
    init,
    clear,
    setApiUrl,
    getApiUrl,
    print,
    printError,
  }
})

function inTime(step: Promise<unknown>) {
  let timer: ReturnType<typeof setTimeout>
  const tooLate = new Promise((_, reject) => {
    timer = setTimeout(() => reject(new Error('The service does not answer.')), PATIENCE)
  })
  return Promise.race([step, tooLate]).finally(() => clearTimeout(timer))
}

async function fetchTheRest() {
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
