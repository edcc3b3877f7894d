/*
 * Runs `createChecklistWork` for task 7 against a service kept in memory. `checklists` and
 * `records` are what that service holds: the mocked calls read and change them, and a test assigns
 * them anew to play a colleague on another device. `shown`, in contrast, tells what the work
 * itself holds, so that comparing the two reveals anything displayed without being stored. `open`
 * reads once, which has to come before a press, because a press compares what was shown with what
 * is read when its turn comes.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import { toasts } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import { createChecklistWork } from './checklistWork'
import { progressState } from './progress'

const untouched = { startDateTime: null, isCompleted: false, completedDateTime: null }
/**
 * One date for all tests, so that a start which has been kept can be told from a new one.
 */
const begun = { ...untouched, startDateTime: new Date() }

/**
 * The same id serves for the association and for its list, which lets `update` find a checklist by
 * the key it is sent.
 */
const checklist = (id: number, state: object) => ({
  taskInteractiveListAssociationId: id,
  taskId: 7,
  interactiveListId: id,
  interactiveList: { interactiveListName: `List ${id}` },
  ...state,
})
/** Both lists ask for the parking brake. */
const steps: Record<number, object[]> = {
  1: [
    { interactiveListStepAssociationId: 11, interactiveListId: 1, stepId: 1, step: { stepName: 'Pads' } },
    { interactiveListStepAssociationId: 12, interactiveListId: 1, stepId: 2, step: { stepName: 'Parking Brake' } },
  ],
  2: [{ interactiveListStepAssociationId: 21, interactiveListId: 2, stepId: 2, step: { stepName: 'Parking Brake' } }],
}

let checklists: { interactiveListId: number }[]
let records: { taskInteractiveListStepId: number; interactiveListStepAssociationId: number }[]
const stored = (id: number, interactiveListStepAssociationId: number, state: object) => ({
  taskInteractiveListStepId: id,
  interactiveListStepAssociationId,
  ...state,
})

async function open() {
  const progress = createChecklistWork(7)
  await progress.read()
  /** What shows, as "1 In Progress": the lists by their ids, then the steps. */
  const shown = () => [
    ...(progress.work.value?.checklists ?? []).map((one) => `${one.interactiveListId} ${progressState(one)}`),
    ...(progress.work.value?.steps ?? []).map(
      ({ association, record }) => `${association.interactiveListStepAssociationId} ${progressState(record)}`,
    ),
  ]
  return { ...progress, shown }
}

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  checklists = [checklist(1, untouched), checklist(2, untouched)]
  records = []
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource, query) => {
    // A copy, so that what is pushed to the service later does not slip into a list that was
    // handed out before.
    if (resource === 'taskinteractivelistassociations') return answer([...checklists])
    if (resource === 'taskinteractiveliststeps') return answer([...records])
    // The remaining resource is the steps of one list, whose id is taken from the filter:
    // `"value":2` answers with the steps of list 2.
    return answer(steps[Number(JSON.stringify(query).match(/"value":(\d+)/)?.[1])])
  })
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_area, _resource, item) => {
    const created = { ...stored(50 + records.length, item.interactiveListStepAssociationId, {}) }
    // `created` goes last, since the item itself comes with the key 0.
    records.push({ ...item, ...created })
    return answer({ ...item, ...created })
  })
  vi.spyOn(ApiService, 'updateItem').mockImplementation(update)
})

/**
 * Merges what is sent into the stored one, and answers with what was sent. It is a declaration of
 * its own so that a test can queue it for a single call.
 */
async function update(_area: string, resource: string, id: unknown, item: DataRecord) {
  if (resource === 'taskinteractiveliststeps')
    records = records.map((one) => (one.taskInteractiveListStepId === id ? { ...one, ...item } : one))
  else checklists = checklists.map((one) => (one.interactiveListId === id ? { ...one, ...item } : one))
  return answer(item)
}

it('starts a checklist with its first step, and with a step of its own that is started', async () => {
  const { pressChecklist, pressStep, shown } = await open()
  await pressChecklist(1)
  await pressStep(21)
  // Pressing list 1 starts 11 but leaves 12 alone; pressing 21 starts list 2 along with it.
  expect(shown()).toEqual(['1 In Progress', '2 In Progress', '11 In Progress', '12 Not Started', '21 In Progress'])
})

it('completes the same step in the other checklist, but only the checklist that was worked on', async () => {
  checklists = [checklist(1, begun), checklist(2, begun)]
  records = [stored(1, 11, { ...begun, isCompleted: true }), stored(2, 12, begun)]
  const { pressStep, shown } = await open()
  await pressStep(12)
  // Step 12 was the last open one of list 1, which is completed with it. 21 is the same step 2, so
  // it is completed too, yet list 2 stays in progress although nothing is left to do in it.
  expect(shown()).toEqual(['1 Completed', '2 In Progress', '11 Completed', '12 Completed', '21 Completed'])
  // For 21 alone, which had no record: it is created as started, then updated as completed.
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
})

it('has the same come along with a step that was stored elsewhere', async () => {
  const { carryOn, shown } = await open()
  records = [stored(2, 12, begun)]
  // Stores nothing for 12 itself; it reads the step as begun and starts list 1, to which it
  // belongs.
  await carryOn(12)
  expect(shown().slice(0, 2)).toEqual(['1 In Progress', '2 Not Started'])

  records = [stored(1, 11, { ...begun, isCompleted: true }), stored(2, 12, { ...begun, isCompleted: true })]
  await carryOn(12)
  expect(shown()).toEqual(['1 Completed', '2 Not Started', '11 Completed', '12 Completed', '21 Completed'])
})

it('goes on from where a colleague has come on another device', async () => {
  const { pressStep, shown } = await open()
  checklists = [checklist(1, begun), checklist(2, untouched)]
  records = [stored(9, 11, { ...begun, isCompleted: true, notes: 'Worn' }), stored(8, 12, begun)]
  await pressStep(11)
  // The press was meant to start 11, which turns out to be completed, so it merely brings the
  // display up to date.
  expect(shown()).toEqual(['1 In Progress', '2 Not Started', '11 Completed', '12 In Progress', '21 Not Started'])
  expect(ApiService.updateItem).not.toHaveBeenCalled()

  await pressStep(12)
  expect(shown()).toContain('1 Completed')
  // Completing sends the whole checklist, so the colleague's start has to be in it and not a new
  // date.
  expect(checklists[0]).toMatchObject({ startDateTime: begun.startDateTime, isCompleted: true })
})

it.each<[string, (work: Awaited<ReturnType<typeof open>>) => Promise<void>]>([
  ['step', ({ pressStep }) => pressStep(12)],
  ['checklist', ({ pressChecklist }) => pressChecklist(1)],
])('stores once what was measured at a %s that a colleague has completed, and says what is not', async (_, press) => {
  checklists = [checklist(1, begun), checklist(2, begun)]
  records = [stored(1, 11, begun), stored(2, 12, begun), stored(3, 21, begun)]
  const work = await open()
  const typed = new Set([2, 3])
  // The first save fails, whichever key it is for; later ones succeed and take the key out of
  // `typed`, after which its fields have no changes.
  const save = vi.fn(async (key: number) => void typed.delete(key)).mockRejectedValueOnce({ status: 500 })
  for (const key of [1, 2, 3]) work.fields.set(key, { hasChanges: () => typed.has(key), save: () => save(key) })

  checklists = checklists.map((one) => ({ ...one, isCompleted: true }))
  records = records.map((one) => ({ ...one, isCompleted: true }))
  // Both presses note "In Progress" as shown, but find "Completed" on reading.
  await Promise.all([press(work), press(work)])
  // The first press fails for 2 and saves 3, the same step in the other list. The second finds
  // changes at 2 alone. Key 1 has none throughout.
  expect(save.mock.calls).toEqual([[2], [3], [2]])
  expect(toasts.map(({ text }) => text)).toEqual([
    '"Parking Brake" is completed, but its fields still have to be saved:',
  ])
  expect(ApiService.updateItem).not.toHaveBeenCalled()
})

it('has a press wait for the step that is being created', async () => {
  checklists = [checklist(1, begun), checklist(2, untouched)]
  const { pressChecklist, pressStep, shown } = await open()
  // All three are pressed before anything is stored. The first creates 11; the second was meant to
  // start it, finds it started and does nothing; the third completes the list, creating 12 and 21
  // on the way.
  await Promise.all([pressStep(11), pressStep(11), pressChecklist(1)])
  expect(records.map((record) => record.interactiveListStepAssociationId)).toEqual([11, 12, 21])
  expect(shown()).toEqual(['1 Completed', '2 Not Started', '11 Completed', '12 Completed', '21 Completed'])
})

it('shows nothing as done that could not be stored, and goes on from there', async () => {
  checklists = [checklist(1, begun)]
  records = [stored(1, 11, begun), stored(2, 12, begun)]
  const { pressChecklist, shown } = await open()
  // The update of 11 goes through, the one of 12 fails; after these two the usual mock answers
  // again.
  vi.mocked(ApiService.updateItem).mockImplementationOnce(update).mockRejectedValueOnce(new Error('Offline'))
  await expect(pressChecklist(1)).rejects.toThrow('"Parking Brake" could not be saved:')
  // The checklist is stored after its steps, so it is still in progress and can be pressed again.
  expect(shown()).toEqual(['1 In Progress', '11 Completed', '12 In Progress'])
  await pressChecklist(1)
  expect(shown()).toEqual(['1 Completed', '11 Completed', '12 Completed'])
})

it('looks before it creates a step again whose answer was lost', async () => {
  checklists = [checklist(1, begun)]
  const { pressStep, shown } = await open()
  // The service stores the step, but the caller sees a failure, as when a connection breaks before
  // the answer arrives.
  vi.mocked(ApiService.createItem).mockImplementationOnce(async () => {
    records.push(stored(9, 11, begun))
    throw new LostAnswer('The connection was lost.')
  })
  await expect(pressStep(11)).rejects.toThrow()
  expect(shown()).toEqual(['1 In Progress', '11 Not Started', '12 Not Started'])
  // Reading first finds record 9 as started, which no longer matches the "Not Started" that was
  // shown, so nothing is created a second time.
  await pressStep(11)
  expect(shown()).toEqual(['1 In Progress', '11 In Progress', '12 Not Started'])
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
})
