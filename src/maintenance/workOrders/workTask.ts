/*
 * Loads the tasks of a work order and puts their codes into words. `fetchWorkTasks` brings the
 * tasks with the related records that the text functions read, and `fetchForTasks` joins further
 * rows to them, so that one table row can show both its own values and those of its task.
 */
import { ApiService } from '../../core/api/ApiService'
import type { RecordGroup } from '../../core/api/getList'
import { allOf, equals } from '../../core/api/query'
import { type MaintenanceCode, processMaintenanceCode } from '../../core/maintenanceCodes'

interface Code {
  code: string
  name: string
}

/** A task of a work order, as its report shows it. */
export interface WorkTask {
  taskId: number
  workRequestId: number
  name: string
  disposition?: { status?: { name: string } } | null
  systemCode?: MaintenanceCode | null
  assemblyCode?: MaintenanceCode | null
  componentCode?: MaintenanceCode | null
  failureCode?: Code | null
  workReason?: Code | null
  workAccomplishedCode?: Code | null
}

/**
 * The text functions show an absent code as blank or '-', so a relation left out here would raise
 * no error.
 */
const expands = [
  'ComponentCode.AssemblyCode.SystemCode',
  'Disposition.Status',
  'FailureCode',
  'WorkAccomplishedCode',
  'WorkReason',
].map((name) => ({ name }))

/** The tasks of a work order. Those of one work request follow each other. */
export async function fetchWorkTasks(workOrderId: number) {
  const { data } = await ApiService.fetchItemList<(RecordGroup & { items: WorkTask[] })[]>('maintenance', 'tasks', {
    filter: allOf(equals('workRequest.workOrderId', workOrderId)),
    groupBy: [{ field: 'workRequestId', dir: 'asc' }],
    expands,
  })
  return data.flatMap(({ items }) => items)
}

/** What belongs to the tasks, in their order, each with its task. */
export async function fetchForTasks<Row>(tasks: WorkTask[], fetch: (taskId: number) => Promise<Row[]>) {
  // The requests run together, yet `Promise.all` keeps the order of the tasks. `task` is spread
  // last and so wins over a field of that name in the row. A task without rows leaves no trace.
  const rows = await Promise.all(tasks.map(async (task) => (await fetch(task.taskId)).map((row) => ({ ...row, task }))))
  return rows.flat()
}

export const codeText = (code?: Code | null) => (code ? `${code.code} ${code.name}` : '')

/**
 * The task's own assembly and system go before those that its component leads to.
 */
export function maintenanceCodeText({ systemCode, assemblyCode, componentCode }: WorkTask) {
  const assembly = assemblyCode ?? componentCode?.assemblyCode
  const system = systemCode ?? (componentCode && assembly?.systemCode)
  return processMaintenanceCode(system ?? null, assembly ?? null, componentCode) || '-'
}

/**
 * Here the component goes first: once it has an assembly, the system is taken from there, and the
 * task's own `systemCode` is not consulted even if that gives none.
 */
export function systemText({ systemCode, componentCode }: WorkTask) {
  const system = componentCode?.assemblyCode ? componentCode.assemblyCode.systemCode : systemCode
  return processMaintenanceCode(system ?? null) || '-'
}
