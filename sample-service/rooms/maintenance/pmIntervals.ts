import { daysAgo } from '../../daysAgo.ts'
import type { Feature } from '../../definitions/feature.ts'
import { field, kind, referTo } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { measureId } from '../reference/measures.ts'

/** One of the intervals at which the asset of the same record is serviced. */
export const intervalOfAsset = field('InputDropDown', 'number', {
  control: {
    resource: {
      service: 'maintenance',
      resource: 'pmintervalassociations',
      value: 'pmIntervalId',
      text: 'pmInterval.name',
      labels: {
        selected: { fields: [{ field: 'pmInterval.name' }] },
        rows: [{ columns: [{ field: 'pmInterval.name' }] }],
      },
      operation: {
        filter: { logic: 'and', filters: [{ field: 'assetId', operator: 'eq', sourceValue: 'assetId' }] },
        orderBy: [{ field: 'pmInterval.name', dir: 'asc' }],
        expands: [{ name: 'PmInterval.PmIntervalGroup.Pm' }],
      },
    },
  },
})

/** The one asset whose preventive maintenance is planned so far. */
export const plannedAsset = '2203'

const pmNames = { 'Truck Service': 'Heavy Trucks', 'Truck Inspection': 'Yearly' }

/** When each one is due next: on which day, and at which reading. */
const intervals: [name: string, pm: keyof typeof pmNames, dueDate: string | null, intervalDueValue: number | null][] = [
  ['Oil and Filters', 'Truck Service', null, 130_000],
  ['Chassis Lubrication', 'Truck Service', daysAgo(-45).slice(0, 10), 127_500],
  ['Annual Inspection', 'Truck Inspection', daysAgo(-120).slice(0, 10), null],
  ['Winter Check', 'Truck Inspection', null, null],
]

const fill = (records: Records) => {
  const { all, add } = records
  const type = { interval: 15_000, measureId: measureId(records, 'Miles') }
  const { pmIntervalTypeStandardId } = add('PmIntervalTypeStandard', type)
  const groups = Object.entries(pmNames).map(([name, pmIntervalGroupName]) => {
    const { pmId } = add('Pm', { name })
    return { name, ...add('PmIntervalGroup', { pmIntervalGroupName, pmId }) }
  })
  const asset = all('Asset').find(({ primaryAssetIdentifier }) => primaryAssetIdentifier === plannedAsset)
  for (const [name, pm, dueDate, intervalDueValue] of intervals) {
    const group: Record<string, unknown> | undefined = groups.find((one) => one.name === pm)
    const { pmIntervalId } = add('PmInterval', {
      name,
      pmIntervalGroupId: group?.pmIntervalGroupId,
      pmIntervalTypeStandardId: intervalDueValue && pmIntervalTypeStandardId,
    })
    add('PmIntervalAssociation', { assetId: asset?.assetId, pmIntervalId, dueDate, intervalDueValue })
  }
}

/** What is done to assets again and again, before anything breaks. */
export const pmIntervals: Feature = {
  kinds: [
    kind('Pm', 'maintenance', 'pms', { shownBy: ['name'] }),
    kind('PmIntervalGroup', 'maintenance', 'pmIntervalGroups', {
      shownBy: ['pmIntervalGroupName'],
      references: referTo('Pm'),
    }),
    kind('PmIntervalTypeStandard', 'maintenance', 'pmIntervalTypeStandards', { references: referTo('Measure') }),
    kind('PmInterval', 'maintenance', 'pmIntervals', {
      shownBy: ['name'],
      references: referTo('PmIntervalGroup', 'PmIntervalTypeStandard'),
    }),
    kind('PmIntervalAssociation', 'maintenance', 'pmIntervalAssociations', {
      shownBy: ['pmInterval.name'],
      references: referTo('Asset', 'PmInterval'),
    }),
  ],
  fill,
}
