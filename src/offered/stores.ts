/*
 * Holds lists and records that several screens share, each in a Pinia store of its own. The
 * personnel, site and vendor stores hand a reading function to referenceList and pass on what it
 * returns, with its fetch renamed after the store. The customer and system stores keep plain refs
 * and ask the service for nothing.
 */
import { defineStore } from 'pinia'
import { ref } from 'vue'
import { ApiService } from '../core/api/ApiService'
import { referenceList } from '../core/referenceList'
import type { DataRecord } from '../core/types'

interface Person {
  personId: number
  firstName: string
  lastName: string
  fullName: string
}

export const usePersonnel = defineStore('personnel', () => {
  const { fetch: fetchPersonnel, ...list } = referenceList<Person>(async () => {
    const { data } = await ApiService.fetchPersonnelList<Person[]>()
    // Reduces each answer to the members of Person; fullName is put together here, so "Ann" and
    // "Lee" become "Ann Lee".
    return data.map(({ personId, firstName, lastName }) => ({
      personId,
      firstName,
      lastName,
      fullName: `${firstName} ${lastName}`,
    }))
  })

  return { ...list, fetchPersonnel }
})

interface Site {
  siteId: number
  name: string
}

export const useSites = defineStore('sites', () => {
  const { fetch: fetchSites, ...list } = referenceList<Site>(async () => {
    const { data } = await ApiService.fetchItemList<Site[]>('sites', 'sites')
    return data.map(({ siteId, name }) => ({ siteId, name }))
  })

  return { ...list, fetchSites }
})

export const useVendorStores = defineStore('vendorStores', () => {
  // Unlike people and sites, these records are kept with whatever members the service sends.
  const { fetch: fetchVendorStores, ...list } = referenceList<DataRecord>(
    async () => (await ApiService.fetchItemList<DataRecord[]>('procurement', 'vendorstores')).data,
  )

  return { ...list, fetchVendorStores }
})

/** The customer's own record. It stays empty: the service has no address yet from which to fetch it. */
export const useCustomer = defineStore('customer', () => {
  const customer = ref<DataRecord>({})

  // Asynchronous although nothing is requested, so callers await it as they do the other stores'
  // fetches.
  const fetchCustomer = async () => customer.value

  return { customer, fetchCustomer }
})

/** What anybody wants remembered until the app closes. */
export const useSystem = defineStore('system', () => {
  const errorLogs = ref<unknown[]>([])
  const warningLogs = ref<unknown[]>([])

  function addErrorLog(entry: unknown) {
    // Entries stay in order of arrival, and equal ones are kept.
    errorLogs.value.push(entry)
  }

  function addWarningLog(entry: unknown) {
    warningLogs.value.push(entry)
  }

  return { errorLogs, warningLogs, addErrorLog, addWarningLog }
})
