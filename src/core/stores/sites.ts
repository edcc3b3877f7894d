/*
 * Keeps the sites in a shared store that loads through `referenceList` and takes over just the id
 * and name of each record.
 */
import { defineStore } from 'pinia'
import { ApiService } from '../api/ApiService'
import { referenceList } from '../referenceList'

interface Site {
  siteId: number
  name: string
}

export const useSites = defineStore('sites', () => {
  const {
    items,
    status,
    fetch: fetchSites,
  } = referenceList<Site>(async () => {
    const { data } = await ApiService.fetchItemList<Site[]>('sites', 'sites')
    return data.map(({ siteId, name }) => ({ siteId, name }))
  })

  return { items, status, fetchSites }
})
