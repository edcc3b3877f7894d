/*
 * Adds the time that people have worked: on tasks that are completed or in progress, and on a
 * training for each technician. It reads tasks, requests, orders, assignments and time managers
 * from the records, so those have to be filled in before.
 */
import { daysAgo } from '../../daysAgo.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'

const minutesLater = (time: string, minutes: number) => new Date(Date.parse(time) + minutes * 60_000).toISOString()

/** Whoever is assigned to a task has worked on it, on the day after it was ordered; on every third one in two goes. */
export const fillLabor = (records: Records) => {
  const { add, all, find } = records
  const begun = ['Completed', 'In Progress'].map((name) => dispositionId(records, 'Task', name))
  // Time is booked on a person's time manager, not on the person, so a task leads to its worker
  // and from there to the manager. If a task had several workers, the last one would count.
  const managerOf = new Map(all('TimeManager').map(({ personId, timeManagerId }) => [personId, timeManagerId]))
  const workerOf = new Map(all('PersonsTasks').map(({ taskId, personId }) => [taskId, personId]))

  const work = ({ taskId }: Row, startTime: string, duration: number, workDescription: string | null) =>
    add('TimeSegment', {
      timeManagerId: managerOf.get(workerOf.get(taskId)),
      taskId,
      startTime,
      endTime: minutesLater(startTime, duration),
      duration,
      workDescription,
    })

  all('Task')
    .filter((task) => begun.includes(task.dispositionId))
    .forEach((task, index) => {
      const order = find('WorkOrder', find('WorkRequest', task.workRequestId)?.workOrderId)
      // A task whose request has no order gives no start time, so nothing is booked on it.
      if (!order) return
      const start = minutesLater(String(order.dateTimeCreated), 24 * 60)
      const duration = Number(task.estimatedHours) * 60
      // Index 1 is done as planned, index 2 has no description, and index 0 goes on to the two
      // segments below: 30 minutes to find the cause, then from a full hour after the start the
      // estimated time, 90 minutes for 1.5 hours.
      if (index % 3) return work(task, start, duration, index % 3 === 1 ? 'Done as planned' : null)
      work(task, start, 30, 'Found the cause')
      work(task, minutesLater(start, 60), duration, 'Fitted and tested')
    })

  // Not all work is done on a vehicle.
  const training = all('LaborActivity').find(({ name }) => name === 'Training')
  for (const { personId } of all('Person').filter(({ isTechnician }) => isTechnician)) {
    const startTime = daysAgo(1, 14)
    add('TimeSegment', {
      timeManagerId: managerOf.get(personId),
      laborActivityId: training?.laborActivityId,
      startTime,
      endTime: minutesLater(startTime, 45),
      duration: 45,
      workDescription: 'High-voltage safety',
    })
  }
}
