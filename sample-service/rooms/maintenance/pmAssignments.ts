/*
 * Records which asset follows which PM and works out how it stands with each. The status is
 * derived, not stored: checkpoints goes from an active assignment to the asset's intervals under
 * that PM and takes the worst state among them. The create and update actions first make sure that
 * no second active assignment arises for the same asset and PM. Sample data is filled through
 * assign and associate, which write assignments and interval associations directly, after the PMs,
 * interval groups, intervals and meters they look up.
 */
import { asRecord, type Call } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { disposition, kind, lookUp, managers, referTo, type Sources, text } from '../../definitions/kind.ts'
import type { Related } from '../../definitions/related.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { newestReading } from '../assets/meters.ts'
import { ownedAssets } from '../assets/models.ts'
import { scheduleOf, stateOf, states } from './pmSchedule.ts'

/** Its intervals also stand in work requests. */
export const plannedAsset = '2203'
/** Nobody has planned its maintenance yet. */
const unplannedAsset = 2205

/** The group of intervals that each type of asset goes by. */
const groupOf: Record<string, string> = {
  Pickup: 'On the Road',
  Van: 'On the Road',
  Bus: 'On the Road',
  'Dump Truck': 'Heavy Trucks',
  'Fire Engine': 'Heavy Trucks',
  Excavator: 'All Engines',
  'Wheel Loader': 'Loaders',
  Mower: 'All Engines',
}

/** How each asset stands with each PM that it follows: as badly as with the worst of its intervals. */
const checkpoints = (records: Sources) => {
  // Gives one row per active assignment and reuses the id of the assignment as its key.
  const { all, find } = records
  const typeIds = new Map(all('PmCheckpointType').map((one) => [one.pmCheckpointTypeName, one.pmCheckpointTypeId]))
  // An association knows just its interval, so the PM is reached through the interval and its
  // group. A missing link on the way gives undefined, which matches no PM that is set.
  const pmOf = ({ pmIntervalId }: Row) =>
    find('PmIntervalGroup', find('PmInterval', pmIntervalId)?.pmIntervalGroupId)?.pmId
  const isActive = (row: Row) => find('Disposition', row.dispositionId)?.dispositionName === 'Active'

  return all('AssetPmAssignment')
    .filter(isActive)
    .map(({ assetPmAssignmentId, assetId, pmId }) => {
      const associations = all('PmIntervalAssociation').filter((one) => one.assetId === assetId && pmOf(one) === pmId)
      // Turns each state into its place in states. An interval without a schedule adds nothing, so
      // it cannot affect the result.
      const reached = associations.flatMap((one) => {
        const schedule = scheduleOf(records, one)
        return schedule ? [states.indexOf(stateOf(schedule))] : []
      })
      const readings = associations.map((one) => newestReading(records, one.meterAssociationId)?.readingTime)
      // The highest place wins, which relies on states running from best to worst: places 0, 2 and
      // 1 give 2. The extra 0 gives the first state when no interval has a schedule, where
      // Math.max would otherwise return -Infinity. The changeDate comes from the first association
      // that has a reading, or is null.
      return {
        assetPmCheckpointId: assetPmAssignmentId,
        assetId,
        pmId,
        checkpointId: typeIds.get(states[Math.max(0, ...reached)]),
        changeDate: readings.find(Boolean) ?? null,
      }
    })
}

/** An asset follows each PM once. What has ended may begin again. */
const requireNew = (
  { assetPmAssignmentId, assetId, pmId, dispositionId: state }: Row,
  { fleet: { records } }: Call,
) => {
  // Guards create and update alike, and has to be called before the row is stored.
  const active = dispositionId(records, 'AssetPmAssignment', 'Active')
  // A missing disposition counts as active. Ended assignments pass, so an asset may have several
  // of those for one PM.
  if (Number(state ?? active) !== active) return
  const isSame = (one: Row) => one.assetId === Number(assetId) && one.pmId === Number(pmId)
  const other = records.all('AssetPmAssignment').find((one) => one.dispositionId === active && isSame(one))
  // On an update the match may be the very row being changed, which is no duplicate.
  if (!other || other.assetPmAssignmentId === assetPmAssignmentId) return
  throw new Refusal(400, { pmId: ['This Asset follows this PM already.'] })
}

/** An asset follows a PM together with all those above it. */
const assign = (records: Records, assetId: number, pmId: unknown) => {
  // Climbs from the PM through parentPMId and adds an active row at each level, until a PM has no
  // parent. The chain of parents therefore must not lead back to itself. The rows are added
  // directly, without requireNew.
  const active = dispositionId(records, 'AssetPmAssignment', 'Active')
  records.add('AssetPmAssignment', { assetId, pmId, dispositionId: active })
  const above = records.find('Pm', pmId)?.parentPMId
  if (above) assign(records, assetId, above)
}

/**
 * What is passed in started is spread last and replaces the nulls, so a caller names only the
 * fields it knows. An empty object, as for Winter Check, leaves them all null.
 */
const associate = (records: Records, assetId: number, pmIntervalId: unknown, started: Row) => {
  const blank = { meterAssociationId: null, initialLastCompletionDate: null, initialLastCompletionValue: null }
  const yearly = { dueMonth: null, dueDay: null }
  records.add('PmIntervalAssociation', { assetId, pmIntervalId, ...blank, ...yearly, ...started })
}

/**
 * Takes the first meter of the asset, or null if it has none.
 */
const meterOf = ({ all }: Records, assetId: number) =>
  all('MeterAssociation').find((one) => one.assetId === assetId)?.meterAssociationId ?? null

/**
 * Keeps the date without the time. Completion dates are later compared as text with whole days, so
 * they need this form.
 */
const dayAgo = (days: number) => daysAgo(days).slice(0, 10)

/**
 * Gives the planned asset three intervals at chosen points and the PM that holds them for work
 * requests to build on.
 */
const fillPlanned = (records: Records, assetId: number) => {
  const meterAssociationId = meterOf(records, assetId)
  // The keys must match the names of stored intervals, since the ids are looked up by them below.
  // For the due month, getUTCMonth counts from 0, so 1 is added: a date in January gives 1.
  const lastDone: Record<string, Row> = {
    'Oil and Filters': {
      meterAssociationId,
      initialLastCompletionValue: 115_000,
      initialLastCompletionDate: dayAgo(230),
    },
    'Annual Inspection': {
      initialLastCompletionDate: dayAgo(245),
      dueMonth: new Date(daysAgo(-120)).getUTCMonth() + 1,
    },
    'Winter Check': {},
  }
  for (const [interval, started] of Object.entries(lastDone)) {
    associate(records, assetId, records.all('PmInterval').find(({ name }) => name === interval)?.pmIntervalId, started)
  }
  assign(records, assetId, records.all('Pm').find(({ name }) => name === 'Truck Inspection')?.pmId)
}

/** Some assets have just been serviced, others are late. */
const startInterval = (records: Records, assetId: number, interval: Row) => {
  // Spreads the assets by the remainder of their id: 0, 1, 2, 3 and 4 give 0.2, 0.42, 0.64, 0.86
  // and 1.08 of an interval used up. Above 1 the work is late. With an interval of 15,000 and a
  // reading of 100,000, a share of 1.08 puts the last service at 83,800, and 32 days ago.
  const share = 0.2 + (assetId % 5) * 0.22
  const standard = records.find('PmIntervalTypeStandard', interval.pmIntervalTypeStandardId)
  // An interval without a measure is not counted by a meter, so it gets none.
  const meterAssociationId = standard?.measureId ? meterOf(records, assetId) : null
  // Without a reading this is NaN, which counts as false below, so the last value is stored as
  // null.
  const reading = Number(newestReading(records, meterAssociationId)?.lifeTotal)
  associate(records, assetId, interval.pmIntervalId, {
    meterAssociationId,
    initialLastCompletionDate: dayAgo(Math.round(30 * share)),
    initialLastCompletionValue: reading ? Math.round(reading - Number(standard?.interval) * share) : null,
  })
}

/**
 * Needs the PMs, their groups and intervals, and the meters with their readings to be stored
 * already.
 */
const fill = (records: Records) => {
  const { all, add } = records
  // The names come from states itself, so that checkpoints can find the id of a type by the name
  // of a state.
  for (const pmCheckpointTypeName of states) add('PmCheckpointType', { pmCheckpointTypeName })

  const planned = ownedAssets.find(({ number }) => String(number) === plannedAsset)
  if (planned) fillPlanned(records, planned.assetId)
  for (const { assetId, number, type } of ownedAssets.filter((asset) => asset.number !== unplannedAsset)) {
    // Each type of owned asset needs an entry in groupOf; without one no group is found, and
    // assign gets no pmId.
    const group = all('PmIntervalGroup').find(({ pmIntervalGroupName }) => pmIntervalGroupName === groupOf[type])
    assign(records, assetId, group?.pmId)
    const first = all('PmInterval').find((one) => one.pmIntervalGroupId === group?.pmIntervalGroupId)
    // The planned asset also follows the PM of its group, but its intervals were set by
    // fillPlanned and are not started again here.
    if (first && String(number) !== plannedAsset) startInterval(records, assetId, first)
  }
}

/** For the screen of an asset. */
export const pmsOfAsset: Related = {
  lists: 'AssetPmAssignment',
  title: 'PMs',
  by: 'assetId',
  rows: [['pm.name'], ['disposition.dispositionName']],
  orderBy: 'pm.name',
}

const may = { create: managers, update: managers }

/** Which asset follows which PM, from when on, and how it stands. */
export const pmAssignments: Feature = {
  kinds: [
    kind('AssetPmAssignment', 'maintenance', 'assetPmAssignments', {
      entityId: 361,
      title: 'Asset PM',
      shownBy: ['pm.name'],
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
      may,
      fields: {
        assetId: lookUp('Asset', 'Asset', { required: true, column: true }),
        pmId: lookUp('PM', 'Pm', { required: true, column: true, opens: 'pm-details' }),
        dispositionId: disposition(),
      },
    }),
    kind('PmCheckpointType', 'maintenance', 'pmCheckpointTypes', { shownBy: ['pmCheckpointTypeName'] }),
    kind('AssetPmCheckpoint', 'maintenance', 'assetPmCheckpoints', {
      entityId: 378,
      isNeverTemplated: true,
      title: 'PM Status',
      figures: checkpoints,
      columns: {
        'asset.primaryAssetIdentifier': text('Asset'),
        'pm.name': text('PM'),
        'checkpoint.pmCheckpointTypeName': text('Status'),
      },
      references: { ...referTo('Asset', 'Pm'), checkpointId: 'PmCheckpointType' },
    }),
  ],
  cards: [
    listCard({
      name: 'asset-pm-checkpoints-list',
      title: 'PM Status',
      for: managers,
      section: undefined,
      lists: 'AssetPmCheckpoint',
      details: 'asset-details',
      key: 'assetId',
      canAdd: false,
      rows: [['asset.primaryAssetIdentifier'], ['pm.name', 'checkpoint.pmCheckpointTypeName']],
      orderBy: 'asset.primaryAssetIdentifier',
    }),
    detailsCard({
      for: managers,
      shows: 'AssetPmAssignment',
      title: 'Asset PM',
      blocks: [{ name: 'PmIntervalAssociations', title: 'PM Interval' }],
      more: { specificationsView: 'AssetPmAssignmentDetails', specificationsCustomSave: true },
    }),
  ],
  actions: {
    'POST maintenance/assetpmassignments/create': (call) => {
      requireNew(asRecord(call.body), call)
      return answer('AssetPmAssignment', create('AssetPmAssignment', call.body, call), call)
    },
    'PUT maintenance/assetpmassignments/:id/update': (call) => {
      // The stored row fills in what was not sent. A request that merely sets an ended assignment
      // to Active is thus still checked by its asset and PM.
      requireNew({ ...existing('AssetPmAssignment', call.place.id, call), ...asRecord(call.body) }, call)
      return answer('AssetPmAssignment', update('AssetPmAssignment', call.place.id, call.body, call), call)
    },
  },
  fill,
}
