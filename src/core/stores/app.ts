import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { ApiService } from '../api/ApiService'
import { whenQuiet } from '../api/sendRequest'
import { CookieStorage } from '../browser/storage'
import { inTime } from '../inTime'
import { closeOutcomes, messages } from '../messages'
import type { DataRecord } from '../types'
import { useAuth } from './auth'
import { useKeyboardEvents } from './keyboardEvents'

/** What is to be printed: the name of a registered component that draws it, and the component's properties. */
export interface PrintJob {
  component: string
  properties: DataRecord
}

export const useApp = defineStore('app', () => {
  const status = ref<'loading' | 'ready'>('loading')
  const appReady = computed(() => status.value === 'ready')
  const appInitStep = ref(0)
  /** As many as `startUp.ts` has, which isn't loaded before somebody signs in. */
  const appInitTotalSteps = ref(10)
  const apiUrl = ref(ApiService.getBaseUrl())
  /** What is being printed, or the failure to do so. */
  const printEvent = shallowRef<PrintJob | { error: unknown } | null>(null)
  let startUp = 0

  /** Called after each sign-in. */
  async function init() {
    const thisStartUp = ++startUp
    /** After a sign-out, the rest would be read for the next person, whose own start-up counts the steps anew. */
    const ensureIsWanted = () => {
      if (thisStartUp !== startUp) throw new Error('The person has signed out meanwhile.')
    }
    status.value = 'loading'
    appInitStep.value = 0
    useKeyboardEvents().init()
    let forgetReads = () => {}
    try {
      const { beginReads, steps, fetchTheRest } = await inTime(import('../startUp'))
      ensureIsWanted()
      forgetReads = beginReads()
      for (const step of steps) {
        await inTime(step())
        ensureIsWanted()
        appInitStep.value++
      }
      const isWanted = () => thisStartUp === startUp
      // A request that is never answered must not keep the others back for ever.
      const firstScreen = inTime(whenQuiet()).catch(console.error)
      void finish(fetchTheRest(firstScreen, isWanted), isWanted)
    } catch (failure) {
      console.error(failure)
      throw failure
    } finally {
      forgetReads()
    }
  }

  async function finish(theRest: Promise<boolean>, isWanted: () => boolean) {
    if (!(await theRest) || !isWanted()) return
    status.value = 'ready'
    // One past the total, which counts only what people wait for.
    appInitStep.value++
  }

  /** Part of signing out: no screen may open before the data of the next person is there. */
  function clear() {
    startUp++
    status.value = 'loading'
    appInitStep.value = 0
    printEvent.value = null
  }
  useAuth().afterSignOut(clear)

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

  /** Prints one thing at a time, so that none is lost. With null, the last one is done. */
  function print(component: string | null, properties: DataRecord = {}) {
    if (component) closeOutcomes()
    if (component && printEvent.value) messages.showWarningMessage('The last print is still being prepared.')
    else printEvent.value = component ? { component, properties } : null
  }

  function printError(error: unknown) {
    console.error(error)
    printEvent.value = { error }
  }

  return {
    status,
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
    // For others, as all of `offered/`.
    appReady,
  }
})
