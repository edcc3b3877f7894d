import type { Call } from '../../call.ts'
import { dayIn } from '../../conditions.ts'
import type { Feature } from '../../definitions/feature.ts'
import { day, field, kind, lookUp, managers, month, number, referTo } from '../../definitions/kind.ts'
import { answer, create, existing, update } from '../../editing.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { meterOffset, newestReading, offsetAt } from '../assets/meters.ts'
import { dayText, scheduleOf } from './pmSchedule.ts'

/** An association also says when its work is due, as the meter shows it: screens ask for one after the other. */
const withDue = (records: Records, association: Row) => {
  const schedule = scheduleOf(records, association)
  const isInDays = schedule?.isInDays
  const offset = meterOffset(records, association.meterAssociationId)
  return Object.assign(association, {
    dueDate: schedule && isInDays ? dayText(schedule.due) : null,
    intervalDueValue: schedule && !isInDays ? schedule.due - offset : null,
  })
}

/** What is due also changes with the interval, and with the device behind the meter. */
const listAssociations = (call: Call) => {
  const { records } = call.fleet
  for (const association of records.all('PmIntervalAssociation')) withDue(records, association)
  return list('PmIntervalAssociation', call)
}

/** What the meter had reached by the end of that day. With a condition, by the readings that are meant. */
const readingBy = (
  day: unknown,
  meterAssociationId: unknown,
  { fleet: { records }, clock }: Call,
  isMeant: (reading: Row) => boolean = () => true,
) =>
  newestReading(
    records,
    meterAssociationId,
    (one) => isMeant(one) && String(dayIn(one.readingTime, clock)) <= String(day),
  )

/** The next service is counted from the newest one, at the reading that was taken for its work order. */
export const restartInterval = (request: Row, call: Call) => {
  const { assetId, pmIntervalId, workRequestId, workOrderId, completedDateTime } = request
  const { records } = call.fleet
  const isMeant = (one: Row) => one.assetId === assetId && one.pmIntervalId === pmIntervalId
  const association = records.all('PmIntervalAssociation').find(isMeant)
  if (!association) return
  const done = String(dayIn(completedDateTime, call.clock))
  // The newest one may itself have been taken up again, and dated anew.
  const isKnown = association.workRequestId === workRequestId
  if (!isKnown && done < String(association.initialLastCompletionDate ?? '')) return
  Object.assign(association, { initialLastCompletionDate: done, workRequestId })
  const { meterAssociationId } = association
  const isTakenForIt = (reading: Row) => Boolean(workOrderId) && reading.workOrderId === workOrderId
  const reached =
    readingBy(done, meterAssociationId, call, isTakenForIt) ??
    // Somebody may have read the meter only afterwards.
    newestReading(records, meterAssociationId, isTakenForIt) ??
    readingBy(done, meterAssociationId, call)
  if (!reached) return
  const offset = offsetAt(records, meterAssociationId, reached.lifeTotal, reached.reading)
  Object.assign(association, { initialLastCompletionValue: Number(reached.lifeTotal) - offset, meterOffset: offset })
}

/** An asset goes by one group of each PM: choosing another one ends the former. */
const withoutOtherGroups = ({ all, find, remove }: Records, { assetId, pmIntervalId }: Row) => {
  const groupOfInterval = (id: unknown) => find('PmIntervalGroup', find('PmInterval', id)?.pmIntervalGroupId)
  const chosen = groupOfInterval(pmIntervalId)
  for (const other of all('PmIntervalAssociation').filter((one) => one.assetId === assetId)) {
    const group = groupOfInterval(other.pmIntervalId)
    if (group !== chosen && group?.pmId === chosen?.pmId) remove('PmIntervalAssociation', other.pmIntervalAssociationId)
  }
}

const readFields = ['meterAssociationId', 'initialLastCompletionDate', 'initialLastCompletionValue']

/** Somebody has read the value off the device that counted on that day. It stays what it was when another one follows. */
const stored = (association: Row, before: Row, call: Call) => {
  const { records } = call.fleet
  if (readFields.some((name) => association[name] !== before[name])) {
    const { meterAssociationId, initialLastCompletionDate: day, initialLastCompletionValue: shown } = association
    const lifeTotal = readingBy(day, meterAssociationId, call)?.lifeTotal ?? 0
    association.meterOffset = offsetAt(records, meterAssociationId, lifeTotal, shown)
  }
  withoutOtherGroups(records, association)
  return answer('PmIntervalAssociation', withDue(records, association), call)
}

/** From when on, and from which reading, each interval is counted for an asset. */
export const pmAssociations: Feature = {
  kinds: [
    kind('PmIntervalAssociation', 'maintenance', 'pmIntervalAssociations', {
      entityId: 362,
      title: 'Asset PM Interval',
      shownBy: ['pmInterval.name'],
      references: referTo('Asset', 'PmInterval'),
      may: { create: managers, update: managers },
      fields: {
        meterAssociationId: lookUp('Meter', 'MeterAssociation'),
        initialLastCompletionDate: day('Last Completed On', { required: true }),
        initialLastCompletionValue: number('Last Completed At', { rules: { NumericMinimum: 0 } }),
        // Only some of the yearly intervals have these.
        dueMonth: month('Due Month', { control: { detailVisible: false } }),
        dueDay: field('InputDropDown', 'number')('Due Day', { control: { detailVisible: false } }),
      },
    }),
  ],
  actions: {
    'GET maintenance/pmintervalassociations': listAssociations,
    'POST maintenance/pmintervalassociations/create': (call) =>
      stored(create('PmIntervalAssociation', call.body, call), {}, call),
    'PUT maintenance/pmintervalassociations/:id/update': (call) => {
      const before = { ...existing('PmIntervalAssociation', call.place.id, call) }
      return stored(update('PmIntervalAssociation', call.place.id, call.body, call), before, call)
    },
  },
}
