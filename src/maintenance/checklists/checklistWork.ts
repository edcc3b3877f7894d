import { type InjectionKey, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { withAdvice } from '../../core/api/LostAnswer'
import type { OwnData } from '../../core/contexts'
import { inTime } from '../../core/inTime'
import { messages, NamedFailure } from '../../core/messages'
import {
  type ChecklistStep,
  readChecklists,
  readSteps,
  readTaskSteps,
  recordOf,
  storeStep,
  type TaskChecklist,
  type TaskStep,
  untouchedStep,
} from './checklistSteps'
import { begun, completed, type Progress, progressState } from './progress'

export interface WorkedStep {
  association: ChecklistStep
  record: TaskStep
}

/** The fields that are open at steps, by the keys of the steps' records. */
export const stepFieldsKey: InjectionKey<Map<number, OwnData>> = Symbol('fields of steps')

interface Work {
  checklists: TaskChecklist[]
  /** Of all checklists. */
  steps: WorkedStep[]
}

/** What the checklists ask for is settled long before people work through them: that is read once. */
async function readWork(taskId: number, known: ChecklistStep[]): Promise<Work> {
  const [checklists, records] = await Promise.all([readChecklists(taskId), readTaskSteps(taskId)])
  const listIds = new Set(checklists.map(({ interactiveListId }) => interactiveListId))
  const lists = await Promise.all(
    [...listIds].map((id) => {
      const steps = known.filter(({ interactiveListId }) => interactiveListId === id)
      return steps.length ? steps : readSteps(id)
    }),
  )
  const steps = lists.flat().map((association) => ({
    association,
    record: recordOf(association, records) ?? untouchedStep(taskId, association),
  }))
  return { checklists, steps }
}

/** Rejects with the first failure, once everything has had its chance. */
async function settle(work: Promise<unknown>[]) {
  const failed = (await Promise.allSettled(work)).find((result) => result.status === 'rejected')
  if (failed) throw failed.reason
}

/** A task's checklists, as people work through them. What shows here is stored: nothing changes before the service has it. */
export function createChecklistWork(taskId: number) {
  const work = shallowRef<Work>()
  const fields = new Map<number, OwnData>()

  async function read(known: ChecklistStep[] = []) {
    work.value = await readWork(taskId, known)
    return work.value
  }

  /** Others may work through the same checklists, and what was sent may be stored though its answer got lost. */
  const readAnew = () => inTime(read(work.value?.steps.map(({ association }) => association)))

  /** One press after the other: a step that is being created has no key yet, and the next would create it again. */
  let last: Promise<unknown> = Promise.resolve()
  function inTurn<Result>(act: () => Promise<Result>) {
    const acting = last.then(act)
    last = acting.catch(() => {})
    return acting
  }

  async function store<Stored>(name: string, storing: Promise<Stored>) {
    try {
      return await storing
    } catch (failure) {
      const advice = 'Press its button again: it then shows what is stored, or sends it anew.'
      throw new NamedFailure(`"${name}" could not be saved:`, withAdvice(failure, advice))
    }
  }

  async function storeChecklist(checklist: TaskChecklist, changes: Partial<Progress>) {
    const { taskInteractiveListAssociationId: id, interactiveList } = checklist
    const changed = { ...checklist, ...changes }
    const sending = ApiService.updateItem('maintenance', 'taskInteractiveListAssociations', id, changed)
    await store(interactiveList.interactiveListName, sending)
    if (!work.value) return
    const checklists = work.value.checklists.map((one) => (one === checklist ? changed : one))
    work.value = { ...work.value, checklists }
  }

  async function change({ association }: WorkedStep, changes: Partial<Progress>) {
    const isMeant = (step: WorkedStep) => step.association === association
    const current = work.value?.steps.find(isMeant)
    if (!work.value || !current) return
    const record = await store(association.step.stepName, storeStep({ ...current.record, ...changes }))
    work.value = {
      ...work.value,
      steps: work.value.steps.map((step) => (isMeant(step) ? { association, record } : step)),
    }
  }

  const start = (step: WorkedStep) => change(step, begun())

  async function complete(step: WorkedStep) {
    const { taskInteractiveListStepId: key, startDateTime } = step.record
    if (!key) await start(step)
    // What was measured there is part of the work.
    const measured = fields.get(key)
    if (measured?.hasChanges()) await store(step.association.step.stepName, measured.save())
    await change(step, { ...(key && !startDateTime && begun()), ...completed() })
  }

  const stepsOf = ({ interactiveListId }: TaskChecklist) =>
    work.value?.steps.filter(({ association }) => association.interactiveListId === interactiveListId) ?? []

  /** What has been looked at once need not be looked at again for another checklist. */
  const completeElsewhere = ({ association }: WorkedStep) =>
    (work.value?.steps ?? [])
      .filter((step) => step.association.stepId === association.stepId && step.association !== association)
      .map(complete)

  async function advanceChecklist(checklist: TaskChecklist) {
    const steps = stepsOf(checklist)
    if (!checklist.startDateTime) {
      await storeChecklist(checklist, begun())
      if (steps[0]?.record.taskInteractiveListStepId === 0) await start(steps[0])
      return
    }
    for (const step of steps) {
      await complete(step)
      await settle(completeElsewhere(step))
    }
    // The checklist comes last, so that its button is still there for what could not be saved.
    await storeChecklist(checklist, completed())
  }

  /** What comes along with a step that has just been started or completed. */
  async function followStep({ association }: WorkedStep) {
    const step = work.value?.steps.find((one) => one.association === association)
    const isOwn = ({ interactiveListId }: TaskChecklist) => interactiveListId === association.interactiveListId
    const checklist = work.value?.checklists.find(isOwn)
    if (!step?.record.isCompleted) {
      if (checklist && !checklist.startDateTime) await storeChecklist(checklist, begun())
      return
    }
    const isLast = checklist && stepsOf(checklist).every(({ record }) => record.isCompleted)
    await settle([...completeElsewhere(step), ...(isLast ? [storeChecklist(checklist, completed())] : [])])
  }

  async function advanceStep(step: WorkedStep) {
    // The step may be stored already, for its notes.
    await (step.record.startDateTime ? complete(step) : start(step))
    await followStep(step)
  }

  /**
   * Colleagues have completed these steps before this person could: what was measured here counts all the same. The buttons
   * of the steps do nothing more by then, so that what fails is left to the Save of the fields.
   */
  async function saveMeasured(done: WorkedStep[]) {
    const stepIds = new Set(done.map(({ association }) => association.stepId))
    const steps = work.value?.steps.filter(({ association }) => stepIds.has(association.stepId)) ?? []
    const saving = steps.map(async ({ association: { step }, record }) => {
      const measured = fields.get(record.taskInteractiveListStepId)
      if (!measured?.hasChanges()) return
      try {
        await measured.save()
      } catch (failure) {
        const what = `"${step.stepName}" is completed, but its fields still have to be saved:`
        messages.showErrorMessage(new NamedFailure(what, withAdvice(failure, 'To save them again does no harm.')))
      }
    })
    await Promise.all(saving)
  }

  /** Does what the person has seen on the button, if that still holds when its turn comes. */
  function press<Item>(
    find: (work: Work) => Item | undefined,
    progressOf: (item: Item) => Progress,
    advance: (item: Item) => Promise<void>,
    stepsIn: (item: Item) => WorkedStep[],
  ) {
    const shown = work.value && find(work.value)
    return inTurn(async () => {
      const item = find(await readAnew())
      if (!shown || !item) return
      const state = progressState(progressOf(item))
      if (state === 'Completed') await saveMeasured(stepsIn(item))
      else if (state === progressState(progressOf(shown))) await advance(item)
    })
  }

  const stepOf = (id: number) => (known: Work) =>
    known.steps.find(({ association }) => association.interactiveListStepAssociationId === id)

  return {
    work,
    fields,
    read: () => inTurn(() => read()),
    stepsOf,
    pressChecklist: (id: number) =>
      press(
        ({ checklists }) => checklists.find((one) => one.taskInteractiveListAssociationId === id),
        (checklist) => checklist,
        advanceChecklist,
        stepsOf,
      ),
    pressStep: (id: number) =>
      press(
        stepOf(id),
        ({ record }) => record,
        advanceStep,
        (step) => [step],
      ),
    /** For a step that stores itself, with its notes. */
    carryOn: (id: number) =>
      inTurn(async () => {
        const step = stepOf(id)(await readAnew())
        if (step) await followStep(step)
      }),
  }
}
