import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { asStored } from '../../core/api/asStored'
import { useUser } from '../../core/stores/user'
import type { Progress } from './progress'

/** A checklist that a task goes by. */
export interface TaskChecklist extends Progress {
  taskInteractiveListAssociationId: number
  taskId: number
  interactiveListId: number
  interactiveList: { interactiveListName: string; notes?: string | null }
}

/** A step in its place in a checklist. */
export interface ChecklistStep {
  interactiveListStepAssociationId: number
  interactiveListId: number
  /** The same step may stand in several checklists. */
  stepId: number
  step: { stepName: string; description?: string | null }
}

/** How far one task has come with a step. */
export interface TaskStep extends Progress {
  /** 0 until it is stored. */
  taskInteractiveListStepId: number
  taskId: number
  interactiveListStepAssociationId: number
  personId?: number
  person?: { firstName: string; lastName: string } | null
  notes: string | null
}

export const readChecklists = async (taskId: number) =>
  (
    await ApiService.fetchItemList<TaskChecklist[]>('maintenance', 'taskinteractivelistassociations', {
      filter: allOf(equals('taskId', taskId)),
      expands: [{ name: 'InteractiveList' }],
    })
  ).data

/** The steps of a checklist in their order. */
export const readSteps = async (interactiveListId: number) =>
  (
    await ApiService.fetchItemList<ChecklistStep[]>('interactivelists', 'interactiveliststepassociations', {
      filter: allOf(equals('interactiveListId', interactiveListId)),
      orderBy: [{ field: 'ordinal', dir: 'asc' }],
      expands: [{ name: 'Step' }],
    })
  ).data

const expands = [{ name: 'Person' }, { name: 'InteractiveListStepAssociation' }]

/** What is stored of the task's steps, in all of its checklists or of a single one. */
export async function readTaskSteps(taskId: number, one?: ChecklistStep) {
  const place = one ? [equals('interactiveListStepAssociationId', one.interactiveListStepAssociationId)] : []
  const query = { filter: allOf(equals('taskId', taskId), ...place), expands }
  return (await ApiService.fetchItemList<TaskStep[]>('maintenance', 'taskinteractiveliststeps', query)).data
}

export const recordOf = ({ interactiveListStepAssociationId: id }: ChecklistStep, records: TaskStep[]) =>
  records.find((record) => record.interactiveListStepAssociationId === id)

/** A step that nobody has begun. Whoever does is the person here. */
export const untouchedStep = (taskId: number, { interactiveListStepAssociationId }: ChecklistStep): TaskStep => ({
  taskInteractiveListStepId: 0,
  taskId,
  interactiveListStepAssociationId,
  personId: useUser().data?.personId,
  startDateTime: null,
  completedDateTime: null,
  isCompleted: false,
  notes: null,
})

/** Resolves with the step as it is stored. */
export async function storeStep(step: TaskStep): Promise<TaskStep> {
  const { taskInteractiveListStepId: id } = step
  const { data } = id
    ? await ApiService.updateItem('maintenance', 'taskinteractiveliststeps', id, step, { expands })
    : await ApiService.createItem('maintenance', 'taskinteractiveliststeps', step, { expands })
  return { ...step, ...asStored(data, step, 'taskInteractiveListStepId') }
}
