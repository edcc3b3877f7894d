import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { storedRecord } from '../../screens/details/storeRecord'

/** A checklist that a task goes by. */
export interface TaskChecklist {
  taskInteractiveListAssociationId: number
  taskId: number
  interactiveListId: number
  interactiveList: { interactiveListName: string }
}

/** A step in its place in a checklist. */
export interface ChecklistStep {
  interactiveListStepAssociationId: number
  step: { stepName: string; description?: string | null }
}

/** How far one task has come with a step. */
export interface TaskStep {
  /** 0 until it is stored. */
  taskInteractiveListStepId: number
  taskId: number
  interactiveListStepAssociationId: number
  personId?: number
  startDateTime: Date | null
  completedDateTime: Date | null
  isCompleted: boolean
  notes: string | null
}

/** The steps of a checklist in their order, each with what is stored of it for the task. */
export async function readSteps({ taskId, interactiveListId }: TaskChecklist) {
  const [steps, records] = await Promise.all([
    ApiService.fetchItemList<ChecklistStep[]>('interactivelists', 'interactiveliststepassociations', {
      filter: allOf(equals('interactiveListId', interactiveListId)),
      orderBy: [{ field: 'ordinal', dir: 'asc' }],
      expands: [{ name: 'Step' }],
    }),
    ApiService.fetchItemList<TaskStep[]>('maintenance', 'taskinteractiveliststeps', {
      filter: allOf(equals('taskId', taskId)),
    }),
  ])
  return steps.data.map((association) => {
    const { interactiveListStepAssociationId: id } = association
    return { association, stored: records.data.find((record) => record.interactiveListStepAssociationId === id) }
  })
}

/** Resolves with the step as it is stored. */
export async function storeStep(step: TaskStep): Promise<TaskStep> {
  const { taskInteractiveListStepId: id } = step
  const { data } = id
    ? await ApiService.updateItem('maintenance', 'taskinteractiveliststeps', id, step)
    : await ApiService.createItem('maintenance', 'taskinteractiveliststeps', step)
  return { ...step, ...storedRecord(data, step, 'taskInteractiveListStepId') }
}
