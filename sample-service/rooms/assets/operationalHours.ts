/*
 * Describes when an asset is at work: a named set of hours hangs on an asset, and its segments,
 * with day, start and duration, hang on that set. A segment therefore reaches its asset only
 * through `operationalHour`, which is the path that the list on the asset's screen follows. Name
 * and hours are defined once and shared by the stored kinds and the form that joins them.
 */
import { detailsCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { field, kind, type Kind, referTo, text, workshop } from '../../definitions/kind.ts'
import type { Related } from '../../definitions/related.ts'

/**
 * Wrapped in objects because the drop-down reads both value and label from `name`. `fill` relies
 * on the order: the first five are its working days.
 */
const days = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'].map((name) => ({ name }))

const name = text('Name', { required: true })
const hours = {
  dayOfTheWeek: field('InputDropDown', 'string')('Day', {
    required: true,
    column: true,
    control: { data: days, valueName: 'name', displayValueName: 'name' },
  }),
  startTime: field('InputTime', 'string')('Start', { required: true, column: true }),
  duration: field('InputHoursMinutes', 'string')('Duration', { required: true, column: true }),
}

const may: Kind['may'] = { create: ['manager'], update: ['manager'], delete: ['manager'] }

/** For the screen of an asset. */
export const hoursOfAsset: Related = {
  lists: 'OperationalHourSegment',
  title: 'Operational Hours',
  by: 'operationalHour.assetId',
  rows: [['operationalHour.name'], ['dayOfTheWeek', 'Start: startTime', 'Duration: duration']],
  orderBy: 'operationalHourSegmentId',
}

export const operationalHours: Feature = {
  kinds: [
    kind('OperationalHour', 'assets', 'operationalHours', {
      shownBy: ['name'],
      may,
      references: referTo('Asset'),
      fields: { name },
    }),
    kind('OperationalHourSegment', 'assets', 'operationalHourSegments', {
      entityId: 350,
      title: 'Operational Hour',
      shownBy: ['dayOfTheWeek', 'startTime'],
      may,
      references: referTo('OperationalHour'),
      columns: { 'operationalHour.name': name },
      fields: hours,
    }),
    // For the form that fills in a name together with its hours. No such record is kept.
    kind('AssetOperationalHour', 'assets', 'assetOperationalHours', {
      key: 'operationalHourSegmentId',
      figures: () => [],
      fields: { name, ...hours },
    }),
  ],
  cards: [
    detailsCard({
      for: workshop,
      shows: 'OperationalHourSegment',
      title: 'Operational Hour',
      more: {
        specificationsView: { name: 'OperationalHourDetails', customSave: { processSave: 'processSave' } },
      },
    }),
  ],
  // Assets have to be there already, since only those found now get hours.
  fill: ({ add, all }) => {
    for (const { assetId } of all('Asset')) {
      const { operationalHourId } = add('OperationalHour', { name: 'Day Shift', assetId })
      for (const { name } of days.slice(0, 5)) {
        // From 07:00 for 8:30 hours, so a shift ends at 15:30. Each asset gets five segments,
        // Monday to Friday.
        add('OperationalHourSegment', { operationalHourId, dayOfTheWeek: name, startTime: '07:00', duration: '8:30' })
      }
    }
  },
}
