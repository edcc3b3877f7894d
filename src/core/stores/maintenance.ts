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

interface OpenWorkRequests {
  workOrderId: number
  openWorkRequests: number
}

interface OpenTasks {
  workOrderId: number
  openTasks: number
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
  const complaints = computed(() => complaintList.items.value ?? [])
  const priorities = computed(() => priorityList.items.value ?? [])

  /** What is still open on the work orders looked at last. */
  const workOrderOpenWorkRequests = ref<OpenWorkRequests[]>([])
  const workOrderOpenTasks = ref<OpenTasks[]>([])

  /** Nothing for a work order that was not looked at, which differs from 0. */
  const openWorkRequestsForWorkOrder = (id: number) =>
    workOrderOpenWorkRequests.value.find(({ workOrderId }) => workOrderId === id)?.openWorkRequests
  const openTasksForWorkOrder = (id: number) =>
    workOrderOpenTasks.value.find(({ workOrderId }) => workOrderId === id)?.openTasks

  function updateWorkOrderOpenWorkRequests(entry: OpenWorkRequests) {
    workOrderOpenWorkRequests.value = remember(entry, workOrderOpenWorkRequests.value)
  }

  function updateWorkOrderOpenTasks(entry: OpenTasks) {
    workOrderOpenTasks.value = remember(entry, workOrderOpenTasks.value)
  }

  return {
    status,
    complaints,
    priorities,
    fetchComplaints: complaintList.fetch,
    fetchPriorities: priorityList.fetch,
    workOrderOpenWorkRequests,
    workOrderOpenTasks,
    openWorkRequestsForWorkOrder,
    openTasksForWorkOrder,
    updateWorkOrderOpenWorkRequests,
    updateWorkOrderOpenTasks,
  }
})

function remember<Entry extends { workOrderId: number }>(entry: Entry, entries: Entry[]) {
  return [entry, ...entries.filter(({ workOrderId }) => workOrderId !== entry.workOrderId)].slice(0, 10)
}
