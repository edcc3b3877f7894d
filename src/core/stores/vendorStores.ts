/*
 * Keeps the vendor stores of the procurement service as a reference list, which supplies the
 * items, the status and the fetching; only the reader is defined here.
 */
import { defineStore } from 'pinia'
import { ApiService } from '../api/ApiService'
import { referenceList } from '../referenceList'
import type { DataRecord } from '../types'

export const useVendorStores = defineStore('vendorStores', () => {
  const {
    items,
    status,
    fetch: fetchVendorStores,
  } = referenceList<DataRecord>(async () => {
    const { data } = await ApiService.fetchItemList<DataRecord[]>('procurement', 'vendorstores')
    return data
  })

  return { items, status, fetchVendorStores }
})
