import { defineStore } from 'pinia'
import { ref } from 'vue'

/** What any part of the client wants remembered until the app closes. */
export const useSystem = defineStore('system', () => {
  const errorLogs = ref<unknown[]>([])
  const warningLogs = ref<unknown[]>([])

  function addErrorLog(entry: unknown) {
    errorLogs.value.push(entry)
  }

  function addWarningLog(entry: unknown) {
    warningLogs.value.push(entry)
  }

  return { errorLogs, warningLogs, addErrorLog, addWarningLog }
})
