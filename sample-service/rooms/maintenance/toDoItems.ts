/*
 * Keeps the to-do items of a work order and lets people tick them off. Person and time of
 * completion are readonly fields, set together by completeItem. fill gives the same five steps to
 * each work order in progress, with a varying number already done.
 */
import type { Call } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import type { Feature } from '../../definitions/feature.ts'
import { field, instant, kind, notes, referTo, text } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, update } from '../../editing.ts'
import type { Records } from '../../records.ts'

/** Whoever came first has done it. */
const completeItem = (call: Call) => {
  // The change is empty because nothing from the body is taken over. What follows writes onto the
  // returned row, so it has to be the stored one.
  const item = update('ToDoItem', call.place.id, {}, call)
  // A second call leaves the first person and time as they are and still answers with the item.
  if (item.completedDate === null) {
    Object.assign(item, { completedByPersonId: call.account.personId, completedDate: call.clock.now.toISOString() })
  }
  return answer('ToDoItem', item, call)
}

const steps = [
  ['Ask the driver when it happens', 'Cold or warm engine, speed, load.'],
  ['Take pictures before the work begins', null],
  ['Check for open recalls', null],
  ['Road test', 'At least 5 miles, some of them uphill.'],
  ['Clean the cab', 'Floor mats and steering wheel, too.'],
] as const

/** Work that has begun has its first steps behind it. */
const fill = (records: Records) => {
  const { all, add } = records
  const inProgress = dispositionId(records, 'WorkOrder', 'In Progress')
  // At least one technician is needed as soon as two work orders are in progress, because the
  // second one has a finished step.
  const technicians = all('Person').filter(({ isTechnician }) => isTechnician)
  all('WorkOrder')
    .filter((order) => order.dispositionId === inProgress)
    .forEach(({ workOrderId }, order) => {
      // The index counts the filtered orders. The first has 0 steps done, the fourth 3, and the
      // sixth starts again at 0, so at least one step stays open.
      const done = order % steps.length
      // With 3 done, steps 0 to 2 get a date and one and the same technician; with two
      // technicians, the fourth order goes to index 3 % 2 = 1.
      steps.forEach(([name, description], step) =>
        add('ToDoItem', {
          workOrderId,
          name,
          description,
          completedByPersonId: step < done ? technicians[order % technicians.length].personId : null,
          completedDate: step < done ? daysAgo(1, 14 + step) : null,
        }),
      )
    })
}

/** What is to be done on a work order beside its tasks, to be ticked off one by one. */
export const toDoItems: Feature = {
  kinds: [
    kind('ToDoItem', 'maintenance', 'toDoItems', {
      schema: 'todo-list-item',
      shownBy: ['name'],
      references: referTo('WorkOrder'),
      may: { create: ['technician', 'manager'], update: ['technician', 'manager'] },
      fields: {
        name: text('Name', { required: true }),
        description: notes('Description'),
        completedByPersonId: field('InputPersonnel', 'number')('Completed By', { to: 'Person', readonly: true }),
        completedDate: instant('Completed', { readonly: true }),
      },
    }),
  ],
  actions: { 'PUT maintenance/todoitems/:id/completetodoitem': completeItem },
  fill,
}
