/*
 * Finds the work done last on the asset that a record concerns. The keys of the record first lead
 * to a subject, meaning an asset and perhaps some systems, by way of the order's requests or the
 * task's codes. Closed tasks are then read twice, for the whole asset and for those systems alone,
 * and a switch picks which list is shown. A change of keys starts all of this again, and the
 * results stay undefined until it is done.
 */
import { computed, ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals, narrow } from '../../core/api/query'
import type { DataRecord, QueryCondition, QueryFilter, QueryOperation } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'

interface Code {
  code: string
  name: string
}

/** A task of a closed work order. */
export interface FinishedTask {
  taskId: number
  workRequest: { workOrder: { workOrderId: number; workOrderIdentifier: string; dateTimeCompleted: Date | null } }
  componentCode?: { assemblyCode?: { systemCode?: { code: string; description: string } | null } | null } | null
  workReason?: Code | null
  workAccomplishedCode?: Code | null
}

/** What a history is about. */
interface Subject {
  assetId?: number
  /**
   * Empty where no system is known; the narrowed list is then not requested at all.
   */
  systemCodeIds: number[]
}

interface History {
  assetId?: number
  tasks: FinishedTask[]
  /** The tasks on those systems that the record on screen is about. */
  ofSystems: FinishedTask[]
}

/**
 * No values give an empty choice, which restricts nothing, so callers check the length first.
 */
const anyOf = (field: string, values: number[]): QueryFilter => ({
  logic: 'or',
  filters: values.map((value) => equals(field, value)),
})

/**
 * Sends the filter alone, without a page, an amount or an order of rows.
 */
async function fetchRows<Row>(area: string, resource: string, filter: QueryFilter) {
  return (await ApiService.fetchItemList<Row[]>(area, resource, { filter })).data
}

/**
 * Takes two requests in turn: the order's work requests, then the tasks of these. The first
 * request decides the asset, even if others name a different one.
 */
async function subjectOfOrder(ofOrder: QueryCondition): Promise<Subject> {
  const requests = await fetchRows<{ workRequestId: number; assetId: number }>(
    'maintenance',
    'workrequests',
    allOf(ofOrder),
  )
  // A choice of nothing would find every task.
  if (!requests.length) return { systemCodeIds: [] }
  const ofRequests = anyOf(
    'workRequestId',
    requests.map(({ workRequestId }) => workRequestId),
  )
  const tasks = await fetchRows<{ systemCodeId?: number | null }>('maintenance', 'tasks', ofRequests)
  // An empty list adds nothing in flatMap, so missing keys vanish: 2, null, 2 becomes 2, 2. The
  // repeat goes later, in subjectOf.
  return { assetId: requests[0].assetId, systemCodeIds: tasks.flatMap(({ systemCodeId }) => systemCodeId || []) }
}

async function fetchSystem(code: string) {
  try {
    return await fetchRows<{ systemCodeId: number }>('maintenance', 'systemcodes', allOf(equals('code', code)))
  } catch (failure) {
    // Without the system, the history is only longer.
    console.error('Unable to read the system of the task', failure)
    return []
  }
}

async function subjectOfTask(task: DataRecord): Promise<Subject> {
  // A task from a list has its system only within its component.
  const code = (task.systemCode ?? task.componentCode?.assemblyCode?.systemCode)?.code
  const identifier = task.workRequest?.asset?.primaryAssetIdentifier
  // Both are looked up at the same time. An empty list leaves system or asset undefined; a failure
  // to read the asset is not caught here and fails the whole history, as nothing can be shown
  // without it.
  const [[system], [asset]] = await Promise.all([
    code ? fetchSystem(code) : [],
    identifier
      ? fetchRows<{ assetId: number }>('assets', 'assets', allOf(equals('primaryAssetIdentifier', identifier)))
      : [],
  ])
  return { assetId: asset?.assetId, systemCodeIds: system ? [system.systemCodeId] : [] }
}

async function subjectOf(record: DataRecord): Promise<Subject> {
  const { assetId, workOrderId, purchaseOrderId, taskId } = record
  // A work order wins over a purchase order. With neither, the condition has no value and the next
  // line sends no request.
  const order = workOrderId ? equals('workOrderId', workOrderId) : equals('purchaseOrderId', purchaseOrderId)
  const ofOrder = order.value ? await subjectOfOrder(order) : undefined
  const ofTask = taskId ? await subjectOfTask(record) : undefined
  // The asset found through the task comes first, then the record's own key, then that of the
  // order. The set drops systems that came up more than once.
  return {
    assetId: ofTask?.assetId ?? (assetId || ofOrder?.assetId),
    systemCodeIds: [...new Set([...(ofOrder?.systemCodeIds ?? []), ...(ofTask?.systemCodeIds ?? [])])],
  }
}

/**
 * The limit of 10 holds for each search by itself. That is why the systems get their own search:
 * the ten newest tasks of the asset might include none of theirs.
 */
const latestTasks = (assetId: number): QueryOperation => ({
  page: 1,
  amount: 10,
  orderBy: [{ field: 'workRequest.workOrder.dateTimeCompleted', dir: 'desc' }],
  expands: [
    { name: 'WorkRequest.WorkOrder' },
    { name: 'ComponentCode.AssemblyCode.SystemCode' },
    { name: 'WorkReason' },
    { name: 'WorkAccomplishedCode' },
  ],
  filter: allOf(
    equals('workRequest.assetId', assetId),
    equals('workRequest.workOrder.disposition.status.name', 'Closed'),
  ),
})

async function fetchTasks(query: QueryOperation) {
  return (await ApiService.fetchItemList<FinishedTask[]>('maintenance', 'tasks', query)).data
}

async function readHistory(record: DataRecord): Promise<History> {
  const { assetId, systemCodeIds } = await subjectOf(record)
  // Without an asset the condition would have no value to compare, so the history is empty
  // instead.
  if (!assetId) return { tasks: [], ofSystems: [] }
  const latest = latestTasks(assetId)
  const [tasks, ofSystems] = await Promise.all([
    fetchTasks(latest),
    systemCodeIds.length ? fetchTasks(narrow(latest, [anyOf('systemCodeId', systemCodeIds)])) : [],
  ])
  return { assetId, tasks, ofSystems }
}

/**
 * What was done last to the asset of a record: to the systems that a work order or task is about, if there is any such
 * work, and to all of them on request.
 */
export function useWorkHistory(record: () => DataRecord) {
  const { answer, failed, load: read } = useAnswer(() => readHistory(record()))
  // Undefined until a person uses the switch. Until then it is on exactly when the systems have
  // tasks, so nobody starts with an empty list while the asset has others.
  const chosen = ref<boolean>()
  const isBySystem = computed({
    get: () => chosen.value ?? Boolean(answer.value?.ofSystems.length),
    set: (isOn) => (chosen.value = isOn),
  })

  // The old answer goes first, so that tasks of the previous record do not stay on screen during
  // the read. The choice goes with it, so the next record begins with its own default.
  function load() {
    answer.value = undefined
    chosen.value = undefined
    void read()
  }
  // Joined to one text, the keys are compared by value: another object with the same keys loads
  // nothing, and an asset 7 alone gives "7,,,".
  const keys = () => ['assetId', 'workOrderId', 'purchaseOrderId', 'taskId'].map((name) => record()[name]).join()
  watch(keys, load, { immediate: true })

  return {
    assetId: computed(() => answer.value?.assetId),
    tasks: computed(() => (isBySystem.value ? answer.value?.ofSystems : answer.value?.tasks)),
    isBySystem,
    failed,
    load,
  }
}
