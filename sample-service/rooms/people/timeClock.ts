/*
 * Records who works on what and when, either by clocking in and out or by entering time segments
 * by hand. A segment belongs to a TimeManager, which stands for one person, and counts as open
 * while its endTime is null. Clocking in closes the open segment before it adds a new one, and
 * manual entries are checked against the open one, so that a person has one at most. Changes to
 * booked time are checked against the order of the task before anything is written.
 */
import { asRecord, type Call } from '../../call.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  instant,
  kind,
  lookUp,
  notes,
  now,
  number,
  referTo,
  type Sources,
  text,
  yesNo,
} from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, forEditing, remove, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { isBooked, requireOpenOrder } from '../accounting/closedOrders.ts'

/**
 * Clock-in and clock-out answer with this, so that the activity and the task with its order and
 * asset come along with the segment.
 */
const shown = ({ fleet: { records } }: Call, segment: Row) =>
  records.present('TimeSegment', segment, ['LaborActivity', 'Task.WorkRequest.WorkOrder', 'Task.WorkRequest.Asset'])

/**
 * Accounts know a personId, but segments a timeManagerId; this leads from one to the other. It
 * gives undefined for a person without a TimeManager.
 */
const managerOf = (personId: unknown, { all }: Sources) => all('TimeManager').find((one) => one.personId === personId)

/**
 * Takes the first match, so it relies on there being no second open segment for the same manager.
 * clockIn and checkTimes see to that.
 */
const openSegmentOf = (timeManagerId: unknown, { all }: Sources) =>
  all('TimeSegment').find((one) => one.timeManagerId === timeManagerId && one.endTime === null)

const openSegment = ({ fleet: { records }, account }: Call) => {
  const manager = managerOf(account.personId, records)
  return { manager, segment: openSegmentOf(manager?.timeManagerId, records) }
}

/** Work that still goes on has no duration. */
const measured = (segment: Row) => {
  const { startTime, endTime } = segment
  // The difference in milliseconds is divided by 60,000 and rounded to whole minutes: 08:00:00 to
  // 09:30:40 is 90.67, stored as 91. When endTime is null, the duration becomes null too, which
  // clears an older one.
  const duration = endTime && Math.round((Date.parse(String(endTime)) - Date.parse(String(startTime))) / 60_000)
  return Object.assign(segment, { duration })
}

/**
 * The end must be set before measured runs, since that reads it. Both change the segment passed
 * in, so it has to be the stored record, not a copy.
 */
const close = (segment: Row, { clock: { now } }: Call) =>
  measured(Object.assign(segment, { endTime: now.toISOString() }))

/** The sent fields count, else those that are stored. */
const checkTimes = ({ body, fleet: { records } }: Call, stored: Row = {}) => {
  // A sent null wins over a stored end, so an update can open a segment again. It is then checked
  // like any other open one.
  const { timeManagerId, startTime, endTime } = { ...stored, ...asRecord(body) }
  if (!endTime) {
    const open = openSegmentOf(timeManagerId, records)
    // An open segment may be saved again without clashing with itself. The comparison is by
    // identity, so stored must be the same object that all lists, not a copy of it.
    if (open && open !== stored) throw new Refusal(400, { endTime: ['This person is clocked in to something else.'] })
  } else if (Date.parse(String(endTime)) < Date.parse(String(startTime))) {
    // Equal times pass and give a duration of 0.
    throw new Refusal(400, { endTime: ['End Time is before Start Time.'] })
  }
}

/** A change may move the time to another task: the orders of both must be open. */
const requireOpenOrders = (segment: Row, call: Call) => {
  // The first round takes the stored task, the second the one that results from the sent fields.
  // If the body has no taskId, both rounds check the same order.
  for (const { taskId } of [segment, { ...segment, ...asRecord(call.body) }]) requireOpenOrder(taskId, call)
}

/**
 * Opening the form is not refused here when the order is closed, unlike saving. Whether the task
 * is booked is only handed on to forEditing.
 */
const editSegment = (call: Call) => {
  const segment = existing('TimeSegment', call.place.id, call)
  return forEditing('TimeSegment', segment, call, isBooked(segment.taskId, call))
}

/**
 * Both checks run before create, so a refused entry leaves no record behind. The duration is
 * worked out afterwards from the stored times, whatever the body says about it.
 */
const createSegment = (call: Call) => {
  requireOpenOrders({}, call)
  checkTimes(call)
  return answer('TimeSegment', measured(create('TimeSegment', call.body, call)), call)
}

/**
 * The stored segment is needed for both checks: for its old task, and to fill in the times that
 * weren't sent. They come before update, so a refusal changes nothing.
 */
const updateSegment = (call: Call) => {
  const segment = existing('TimeSegment', call.place.id, call)
  requireOpenOrders(segment, call)
  checkTimes(call, segment)
  return answer('TimeSegment', measured(update('TimeSegment', call.place.id, call.body, call)), call)
}

/**
 * Nothing is sent that could move the time, so the stored task is the only one to check.
 */
const removeSegment = (call: Call) => {
  requireOpenOrder(existing('TimeSegment', call.place.id, call).taskId, call)
  return remove('TimeSegment', call.place.id, call)
}

/** From the first day on, their time can be booked. */
const hire = (call: Call) => {
  const person = create('Person', call.body, call)
  // Segments refer to the TimeManager, not to the person. Without this record managerOf would find
  // nothing for someone hired after fill has run.
  call.fleet.records.add('TimeManager', { personId: person.personId })
  return answer('Person', person, call)
}

/** A person does one thing at a time: what was open before ends now. */
const clockIn = (call: Call, work: Row) => {
  const { manager, segment } = openSegment(call)
  // This has to come before the new segment is added, or there would be two open ones and
  // openSegmentOf couldn't tell which is current.
  if (segment) close(segment, call)
  const startTime = call.clock.now.toISOString()
  // work replaces one of the two nulls: with a taskId the activity stays null, and the other way
  // round. The times stand after it, so that work can't set them, and the null endTime marks the
  // segment as open.
  const opened = { taskId: null, laborActivityId: null, ...work, startTime, endTime: null, duration: null }
  return shown(call, call.fleet.records.add('TimeSegment', { timeManagerId: manager?.timeManagerId, ...opened }))
}

const clockInTask = (call: Call) => {
  const { taskId } = existing('Task', call.place.id, call)
  // Checked before clockIn, so that a refusal doesn't end what the person is doing at the moment.
  requireOpenOrder(taskId, call)
  return clockIn(call, { taskId })
}

const clockOut = (call: Call) => {
  const { segment } = openSegment(call)
  // Thrown before anything is closed. In clockOutTask it also means that nobody is put on their
  // default activity without having been clocked in.
  if (!segment) throw new Refusal(400, 'You are not clocked in.')
  return shown(call, close(segment, call))
}

/** Some go back to what they do all day. */
const clockOutTask = (call: Call) => {
  // Presented before the next segment starts, so the answer is about the work that ended, not
  // about what follows it.
  const closed = clockOut(call)
  const { defaultLaborActivityId } = call.account.person
  // A null default leaves the person clocked out.
  if (defaultLaborActivityId) clockIn(call, { laborActivityId: defaultLaborActivityId })
  return closed
}

/**
 * The order matters: people.ts gives the parts clerk activity 4, which is Parts Run as long as ids
 * count from 1 in this order.
 */
const activities = ['Shop Cleaning', 'Training', 'Meeting', 'Parts Run', 'Break']

/**
 * Both clock-out routes end the open segment, but only the one for tasks goes on to the default
 * activity. Creating a person is routed here too, because hire has to add the TimeManager.
 */
export const timeClock: Feature = {
  kinds: [
    kind('LaborActivity', 'personnel', 'laborActivities', { shownBy: ['code', 'name'] }),
    kind('TimeManager', 'personnel', 'timeManagers', {
      shownBy: ['person.firstName', 'person.lastName'],
      references: referTo('Person'),
    }),
    kind('TimeSegment', 'personnel', 'timeSegments', {
      entityId: 330,
      schema: 'task-time-segment',
      may: { create: ['technician', 'manager'], update: ['technician', 'manager'], delete: ['manager'] },
      columns: {
        'timeManager.person.firstName': text('First Name'),
        'timeManager.person.lastName': text('Last Name'),
      },
      fields: {
        taskId: lookUp('Task', 'Task', { column: true, opens: 'task-details', control: { readonly: true } }),
        laborActivityId: lookUp('Activity', 'LaborActivity', { column: true }),
        timeManagerId: lookUp('Technician', 'TimeManager', {
          required: true,
          // Others enter the time of their people.
          initially: ({ isTechnician, personId }, records) =>
            isTechnician ? managerOf(personId, records)?.timeManagerId : null,
        }),
        showAllLaborers: yesNo('Show People of All Sites'),
        startTime: instant('Start Time', { required: true, column: true, initially: now }),
        endTime: instant('End Time', { column: true }),
        duration: number('Duration (minutes)', { column: true, control: { readonly: true } }),
        workDescription: notes('Work Description'),
      },
    }),
  ],
  actions: {
    'POST personnel/personnel/create': hire,
    'POST personnel/timemanagers/clockin/task/:id': clockInTask,
    'POST personnel/timemanagers/clockin/indirectlabor/:id': (call) =>
      clockIn(call, { laborActivityId: existing('LaborActivity', call.place.id, call).laborActivityId }),
    'PUT personnel/timemanagers/clockout/task': clockOutTask,
    'PUT personnel/timemanagers/clockout': clockOut,
    'GET personnel/timesegments/:id/edit': editSegment,
    'POST personnel/timesegments/create': createSegment,
    'PUT personnel/timesegments/:id/update': updateSegment,
    'DELETE personnel/timesegments/:id/delete': removeSegment,
  },
  fill: ({ all, add }) => {
    // Covers the people already stored, so theirs must be filled in first; those who come later
    // get their TimeManager from hire.
    for (const { personId } of all('Person')) add('TimeManager', { personId })
    // Codes go up in tens: Shop Cleaning is L10, Break at index 4 is L50.
    activities.forEach((name, index) => add('LaborActivity', { code: `L${index + 1}0`, name }))
  },
  // The parts clerk lends a hand with a task, and has been at it since an hour and a half.
  fillLast: (records) => {
    const { all, add } = records
    const clerk = all('Person').find(({ jobTitle }) => jobTitle === 'Parts Clerk')
    // Task dispositions are compared by id below, and findLast picks the last task in progress.
    // This needs the tasks to be stored, so it can't be done in fill before they are.
    const inProgress = dispositionId(records, 'Task', 'In Progress')
    add('TimeSegment', {
      timeManagerId: all('TimeManager').find(({ personId }) => personId === clerk?.personId)?.timeManagerId,
      taskId: all('Task').findLast((task) => task.dispositionId === inProgress)?.taskId,
      startTime: new Date(Date.now() - 90 * 60_000).toISOString(),
    })
  },
}
