import type { Call } from '../../call.ts'
import { dayIn } from '../../conditions.ts'
import type { Feature } from '../../definitions/feature.ts'
import { day, field, kind, lookUp, managers, month, number, referTo } from '../../definitions/kind.ts'
import { answer, create, existing, update } from '../../editing.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { meterOffset, newestReading } from '../assets/meters.ts'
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

/** The next service is counted from the one that has just been done. */
export const restartInterval = ({ assetId, pmIntervalId, completedDateTime }: Row, call: Call) => {
  const { records } = call.fleet
  const isMeant = (one: Row) => one.assetId === assetId && one.pmIntervalId === pmIntervalId
  const association = records.all('PmIntervalAssociation').find(isMeant)
  if (!association) return
  association.initialLastCompletionDate = dayIn(completedDateTime, call.clock)
  const { meterAssociationId } = association
  const reached = newestReading(records, meterAssociationId)
  if (!reached) return
  const offset = meterOffset(records, meterAssociationId)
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

/** Somebody has read the value off the device that counts at present. It stays what it was when another one follows. */
const stored = (association: Row, before: Row, call: Call) => {
  const { records } = call.fleet
  const { meterAssociationId } = association
  const isRead = ['meterAssociationId', 'initialLastCompletionValue'].some((name) => association[name] !== before[name])
  if (isRead) association.meterOffset = meterOffset(records, meterAssociationId)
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
