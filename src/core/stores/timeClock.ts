import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { ApiService } from '../api/ApiService'
import { isRefusal } from '../api/isRefusal'
import { withAdvice } from '../api/LostAnswer'
import { constants } from '../constants'
import { createLastLook } from '../lastLook'
import { inBackground } from '../lateness'
import { Warning } from '../messages'
import { createPoller } from '../poller'
import type { DataRecord } from '../types'
import { announce, useEntityActions } from '../useEntityActions'
import { useAuth } from './auth'
import { useSettings } from './settings'
import { useUser } from './user'

export interface LaborActivity {
  laborActivityId: number
  code: string
  name: string
}

/** One stretch of labour of one person. */
export interface TimeSegment {
  timeSegmentId?: number
  /** Empty for indirect labour. */
  taskId?: number | null
  /** With its work request, and that one's asset and work order; attached here, the service doesn't send it. */
  task?: DataRecord
  startTime: Date
  /** Null while the person is clocked in. */
  endTime?: Date | null
  /** In minutes. */
  duration?: number
  laborActivityId?: number | null
  laborActivity?: LaborActivity | null
  timeManagerId: number
  timeManager?: DataRecord | null
  workDescription?: string | null
}

/** What the time is booked on. Many vehicles need the same work. */
export function workOf({ task, laborActivity }: TimeSegment) {
  const words = [task?.workRequest?.asset?.primaryAssetIdentifier, task?.name ?? laborActivity?.name]
  return words.filter(Boolean).join(' ')
}

const LOOK = 'Please look at the clock before you try again.'
const UNCONFIRMED = `The service has not confirmed that you are clocked in. ${LOOK}`

/** What the person finds in place of what they wanted to end. */
function runningText(segment: TimeSegment | null) {
  if (!segment) return 'You have been clocked out already.'
  return `Nothing has ended: you are clocked in to “${workOf(segment) || 'something else'}” by now.`
}

/** Marks what the clock announces itself, and shows already. */
const OWN = 'time clock'

const byCode = { orderBy: [{ field: 'code', dir: 'asc' }] }

export const useTimeClock = defineStore('timeClock', () => {
  const currentTimeSegment = ref<TimeSegment | null>(null)
  const clockedIn = computed(() => currentTimeSegment.value?.endTime === null)
  /** The service has said how the clock is. Until then, nobody knows whether time is being booked. */
  const isKnown = ref(false)
  /** The newest clocking in or out. */
  let stamping: Promise<unknown> = Promise.resolve()
  const clockInEnabled = ref(false)
  const laborActivities = shallowRef<LaborActivity[]>([])
  const workAccomplishedCodes = shallowRef<DataRecord[]>([])
  let poller: ReturnType<typeof createPoller> | undefined
  let pollingInterval = 30_000

  async function initializeTimeClock() {
    await updateTimeClock(1)
    await inBackground(fetchLaborActivities)
    await inBackground(fetchWorkAccomplishedCodes)
  }

  /**
   * Reads after so many milliseconds, and from then on again and again. Settles as the first read does; stopped before
   * that, it leaves whoever waits where they are.
   */
  function updateTimeClock(delay: number) {
    stopTimeClock()
    return new Promise<void>((resolve, reject) => {
      const read = async (stopped: AbortSignal) => {
        try {
          await fetchLatestTimeSegment(stopped)
          if (!stopped.aborted) resolve()
        } catch (failure) {
          reject(failure)
          throw failure
        }
      }
      poller = createPoller(read, { every: pollingInterval, afterFailure: 300_000 })
      poller.start(delay)
    })
  }

  /** Once the clock has been started its pace stays. */
  function setTimeClockPollingInterval(milliseconds: number) {
    if (!poller) pollingInterval = milliseconds
  }

  function stopTimeClock() {
    poller?.stop()
  }
  useAuth().atSignOut(stopTimeClock)
  // The next person must not find the clock as this one has left it.
  useAuth().afterSignOut(() => {
    currentTimeSegment.value = null
    isKnown.value = false
  })

  /** A list of the person's open stretch, or an empty one. */
  async function readSegment() {
    const { data } = await ApiService.fetchItemList<TimeSegment[]>('personnel', 'timesegments', {
      amount: 1,
      page: 1,
      filter: {
        filters: [
          { field: 'timeManager.personId', operator: 'eq', value: useUser().data?.personId },
          { field: 'endTime', operator: 'isnull' },
        ],
      },
      expands: [{ name: 'LaborActivity' }],
    })
    return data.slice(0, 1)
  }

  async function fetchLatestTimeSegment(stopped?: AbortSignal) {
    const held = currentTimeSegment.value
    const personId = useUser().data?.personId
    const [segment] = await readSegment()
    if (segment?.taskId) segment.task = await fetchTask(segment.taskId)
    // An answer from before the person clocked in or out would undo that on the screen.
    const isNews = !stopped?.aborted && currentTimeSegment.value === held
    if (!isNews || !isSignedIn(personId)) return
    currentTimeSegment.value = segment ?? null
    isKnown.value = true
  }

  /** Resolves once it is known how the clock is, after whatever stamp is on its way. */
  async function findOut() {
    await stamping
    if (!isKnown.value) await fetchLatestTimeSegment()
  }

  /** Nothing where the task is gone: the time goes on being booked all the same. */
  async function fetchTask(id: number) {
    const query = { expands: [{ name: 'WorkRequest', expands: [{ name: 'WorkOrder' }, { name: 'Asset' }] }] }
    try {
      return (await ApiService.fetchItem<DataRecord>('maintenance', 'tasks', id, query)).data
    } catch (failure) {
      if (!isRefusal(failure)) throw failure
      return undefined
    }
  }

  async function fetchLaborActivities() {
    const { data } = await ApiService.fetchItemList<LaborActivity[]>('personnel', 'laboractivities', byCode)
    laborActivities.value = data
  }

  async function fetchWorkAccomplishedCodes() {
    const { data } = await ApiService.fetchItemList<DataRecord[]>('maintenance', 'workaccomplishedcodes', byCode)
    workAccomplishedCodes.value = data
  }

  /** Somebody else may have signed in while the service was thinking. */
  const isSignedIn = (personId?: number) => useUser().data?.personId === personId

  /** Whoever leaves meanwhile waits for the stamp. */
  function stamp<Stamp>(stamped: Promise<Stamp>) {
    stamping = stamped.catch(() => {})
    return stamped
  }

  /** Clocking out of a task may leave the person clocked into something else: what the service answers counts. */
  async function take(request: Promise<{ data: TimeSegment | null }>, isClockingIn: boolean) {
    const personId = useUser().data?.personId
    const before = currentTimeSegment.value
    try {
      const { data } = await request
      if (isClockingIn && data?.endTime !== null) throw new Error(UNCONFIRMED)
      if (isSignedIn(personId)) {
        currentTimeSegment.value = data
        isKnown.value = true
      }
      announceTimes([before, data])
      return data
    } catch (failure) {
      // The stamp may have been stored all the same: the toolbar and lists of times find out.
      if (isSignedIn(personId)) {
        isKnown.value = false
        announce('Vantrel.TimeSegment', 'update', 0)
      }
      throw withAdvice(failure, LOOK)
    }
  }

  /** Other screens may show what has ended as well as what begins. */
  function announceTimes(segments: (TimeSegment | null)[]) {
    const ids = new Set(segments.flatMap((segment) => segment?.timeSegmentId ?? []))
    for (const id of ids) announce('Vantrel.TimeSegment', 'update', id, OWN)
  }
  // Whoever forgot to clock out enters the end by hand.
  useEntityActions(({ action, entityName, source }) => {
    if (entityName !== 'Vantrel.TimeSegment' || action === 'fetch' || source === OWN) return
    fetchLatestTimeSegment().catch(console.error)
  })

  const look = createLastLook()

  /** The person may have clocked in to something else on another device: only what they see ends. */
  async function endSeen(send: () => Promise<{ data: TimeSegment | null }>) {
    const seen = currentTimeSegment.value
    const open = await look(readSegment)
    if (open && open.at(0)?.timeSegmentId !== seen?.timeSegmentId) {
      await fetchLatestTimeSegment()
      throw new Warning(runningText(currentTimeSegment.value))
    }
    return take(send(), false)
  }
  const clockOut = (send: () => Promise<{ data: TimeSegment | null }>) => stamp(endSeen(send))

  const clockInTask = (taskId: number) => stamp(take(ApiService.clockInTask(taskId), true))
  const clockOutTask = () => clockOut(ApiService.clockOutTask)

  /** Into the labour activity, or out when there is none. */
  const clockInOut = (laborActivityId: number | null) =>
    laborActivityId === null
      ? clockOut(ApiService.clockOut)
      : stamp(take(ApiService.clockInIndirectLabor(laborActivityId), true))

  /** Without the setting everybody may clock in by hand. */
  function fetchClockInEnabled() {
    const setting = useSettings().customersetting({ key: constants.Personnel.ALLOW_MANUAL_LABOR_CREATION })
    clockInEnabled.value = !setting || setting.value === 'Enabled'
  }

  return {
    currentTimeSegment,
    clockedIn,
    isKnown,
    clockInEnabled,
    laborActivities,
    workAccomplishedCodes,
    initializeTimeClock,
    updateTimeClock,
    stopTimeClock,
    fetchLatestTimeSegment,
    findOut,
    fetchLaborActivities,
    fetchWorkAccomplishedCodes,
    clockInTask,
    clockOutTask,
    clockInOut,
    fetchClockInEnabled,
    // For others, as all of `offered/`.
    setTimeClockPollingInterval,
  }
})
