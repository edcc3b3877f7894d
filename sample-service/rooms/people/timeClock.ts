import type { Call } from '../../call.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { existing } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'

const shown = ({ fleet: { records } }: Call, segment: Row) =>
  records.present('TimeSegment', segment, ['LaborActivity', 'Task.WorkRequest.WorkOrder'])

const openSegment = ({ fleet: { records }, account }: Call) => {
  const manager = records.all('TimeManager').find(({ personId }) => personId === account.personId)
  const isOpen = (one: Row) => one.timeManagerId === manager?.timeManagerId && one.endTime === null
  return { manager, segment: records.all('TimeSegment').find(isOpen) }
}

const close = (segment: Row, { clock: { now } }: Call) => {
  const minutes = Math.round((now.getTime() - Date.parse(String(segment.startTime))) / 60_000)
  return Object.assign(segment, { endTime: now.toISOString(), duration: minutes })
}

/** A person does one thing at a time: what was open before ends now. */
const clockIn = (call: Call, work: Row) => {
  const { manager, segment } = openSegment(call)
  if (segment) close(segment, call)
  const startTime = call.clock.now.toISOString()
  const opened = { taskId: null, laborActivityId: null, ...work, startTime, endTime: null, duration: null }
  return shown(call, call.fleet.records.add('TimeSegment', { timeManagerId: manager?.timeManagerId, ...opened }))
}

const clockOut = (call: Call) => {
  const { segment } = openSegment(call)
  if (!segment) throw new Refusal(400, 'You are not clocked in.')
  return shown(call, close(segment, call))
}

const activities = ['Shop Cleaning', 'Training', 'Meeting', 'Parts Run', 'Break']

export const timeClock: Feature = {
  kinds: [
    kind('LaborActivity', 'personnel', 'laborActivities', { shownBy: ['code', 'name'] }),
    kind('TimeManager', 'personnel', 'timeManagers', { references: referTo('Person') }),
    kind('TimeSegment', 'personnel', 'timeSegments', {
      references: referTo('TimeManager', 'Task', 'LaborActivity'),
      may: { create: ['technician', 'manager'], update: ['technician', 'manager'], delete: ['manager'] },
    }),
  ],
  actions: {
    'POST personnel/timemanagers/clockin/task/:id': (call) =>
      clockIn(call, { taskId: existing('Task', call.place.id, call).taskId }),
    'POST personnel/timemanagers/clockin/indirectlabor/:id': (call) =>
      clockIn(call, { laborActivityId: existing('LaborActivity', call.place.id, call).laborActivityId }),
    'PUT personnel/timemanagers/clockout/task': clockOut,
    'PUT personnel/timemanagers/clockout': clockOut,
  },
  fill: ({ all, add }) => {
    for (const { personId } of all('Person')) add('TimeManager', { personId })
    activities.forEach((name, index) => add('LaborActivity', { code: `L${index + 1}0`, name }))
  },
  // The parts clerk lends a hand with a task, and has been at it since an hour and a half.
  fillLast: (records) => {
    const { all, add } = records
    const clerk = all('Person').find(({ jobTitle }) => jobTitle === 'Parts Clerk')
    const inProgress = dispositionId(records, 'Task', 'In Progress')
    add('TimeSegment', {
      timeManagerId: all('TimeManager').find(({ personId }) => personId === clerk?.personId)?.timeManagerId,
      taskId: all('Task').findLast((task) => task.dispositionId === inProgress)?.taskId,
      laborActivityId: null,
      startTime: new Date(Date.now() - 90 * 60_000).toISOString(),
      endTime: null,
      duration: null,
    })
  },
}
