/*
 * Holds the complaints and the priorities of the maintenance area, each read from the service when
 * its fetch is called. Both lists are given the same `status`, so its value alone does not tell
 * which of them it is about.
 */
import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { ApiService } from '../api/ApiService'
import { referenceList, type FetchStatus } from '../referenceList'

export interface Complaint {
  complaintId: number
  code: string
  description: string
}

export interface Priority {
  priorityId: number
  priorityName: string
}

export const useMaintenance = defineStore('maintenance', () => {
  const status = ref<FetchStatus>('loading')
  const complaintList = referenceList<Complaint>(async () => {
    const { data } = await ApiService.fetchItemList<Complaint[]>('maintenance', 'complaints')
    return data
  }, status)
  const priorityList = referenceList<Priority>(async () => {
    const { data } = await ApiService.fetchItemList<Priority[]>('maintenance', 'priorities')
    return data
  }, status)
  // While a list has no items, readers get an empty array and can loop without a check.
  const complaints = computed(() => complaintList.items.value ?? [])
  const priorities = computed(() => priorityList.items.value ?? [])

  return {
    status,
    complaints,
    priorities,
    fetchComplaints: complaintList.fetch,
    fetchPriorities: priorityList.fetch,
  }
})
