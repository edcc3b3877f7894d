/*
 * Defines PMs, the groups they are split into and the intervals of those groups, with the cards
 * that managers see them on, and supplies the first rows. The three lists of starting data refer
 * to one another by name. fill turns these names into ids and goes from PMs to groups to
 * intervals, because each level needs the ids of the one above. A PM can also point at another PM
 * through parentPMId, which here means the PM that it includes. The result is joined with the
 * intervalTypes feature, whose module also receives each new interval through addIntervalType.
 */
import { detailsCard, listCard, plainCard } from '../../definitions/card.ts'
import { join } from '../../definitions/feature.ts'
import { disposition, kind, lookUp, managers, referTo, text } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'
import { addIntervalType, intervalTypes } from './intervalTypes.ts'

/** Each one includes the next one that it names, as a truck's service includes what every vehicle gets. */
const pms: [name: string, description: string, includes?: string][] = [
  ['Truck Service', 'What a heavy truck needs to keep running', 'General Service'],
  ['Truck Inspection', 'What the law asks of a heavy truck'],
  ['General Service', 'What every vehicle on the road needs', 'Safety Check'],
  ['Safety Check', 'What everything with an engine needs'],
  ['Loader Service', 'What a wheel loader needs to keep running'],
  ['Winter Service', 'Now part of the inspection'],
]
/**
 * Matched by name alone, for PMs, groups and intervals alike, so an interval called Snow Plows
 * would start as Inactive too. A name that is not listed starts as Active: the interval Winter
 * Check does, the PM Winter Service does not.
 */
const closed = ['Winter Service', 'Snow Plows']

/** Those who follow a PM choose one of its groups. */
const groups: [name: string, pm: string][] = [
  ['Heavy Trucks', 'Truck Service'],
  ['Yearly', 'Truck Inspection'],
  ['Light Trucks', 'Truck Service'],
  ['On the Road', 'General Service'],
  ['All Engines', 'Safety Check'],
  ['Loaders', 'Loader Service'],
  ['Snow Plows', 'Truck Service'],
]

/**
 * The second entry must match the name of a group exactly, since fill finds the group's id by it.
 * Oil and Filters belongs to Heavy Trucks and so to Truck Service, which includes General Service
 * and, through it, Safety Check.
 */
const intervals: [name: string, group: string][] = [
  ['Oil and Filters', 'Heavy Trucks'],
  ['Chassis Lubrication', 'Heavy Trucks'],
  ['Annual Inspection', 'Yearly'],
  ['Winter Check', 'Yearly'],
  ['Oil Change', 'Light Trucks'],
  ['Tires and Brakes', 'On the Road'],
  ['Walk-Around', 'All Engines'],
  ['Hydraulic Oil', 'Loaders'],
]

const fill = (records: Records) => {
  const { add } = records
  // The disposition is looked up for one kind, so each call has to name the kind of the row that
  // is about to be added.
  const standing = (kind: string, name: string) =>
    dispositionId(records, kind, closed.includes(name) ? 'Inactive' : 'Active')

  // Keyed by name: of two PMs with the same name, the map would keep the id of the later one.
  const pmIds = new Map(
    pms.map(([name, description]) => {
      // The parent has to wait: Truck Service includes General Service, which stands two places
      // further down and has no id yet.
      const pm = add('Pm', { name, description, parentPMId: null, dispositionId: standing('Pm', name) })
      return [name, pm.pmId]
    }),
  )
  // With all ids known, the order of the list no longer matters. Truck Service gets the id of
  // General Service, which in turn gets that of Safety Check. A PM without a third entry keeps its
  // null.
  for (const [name, , includes] of pms) {
    if (includes) Object.assign(records.find('Pm', pmIds.get(name)) ?? {}, { parentPMId: pmIds.get(includes) })
  }

  const groupIds = new Map(
    groups.map(([pmIntervalGroupName, pm]) => {
      // Several groups may share a PM: Heavy Trucks, Light Trucks and Snow Plows all get the id of
      // Truck Service. A group has a disposition of its own, so Snow Plows starts as Inactive
      // under an Active PM.
      const placed = { pmId: pmIds.get(pm), dispositionId: standing('PmIntervalGroup', pmIntervalGroupName) }
      return [pmIntervalGroupName, add('PmIntervalGroup', { pmIntervalGroupName, ...placed }).pmIntervalGroupId]
    }),
  )
  for (const [name, group] of intervals) {
    const placed = { pmIntervalGroupId: groupIds.get(group), dispositionId: standing('PmInterval', name) }
    // scheduleOf in pmSchedule.ts finds the type of an interval through these three ids. They
    // start as null, and the new row goes to addIntervalType as soon as it is added.
    const noType = { pmIntervalTypeStandardId: null, pmIntervalTypeAnnualId: null, pmIntervalTypeFlexDateId: null }
    addIntervalType(records, add('PmInterval', { name, description: null, ...placed, ...noType }))
  }
}

/**
 * Shared by all three kinds. standing asks for these two names, so a renamed one has to change
 * there as well.
 */
const dispositions = { Active: 'Active', Inactive: 'Inactive' }
/**
 * Delete is not listed; the starting data retires an entry by making it Inactive.
 */
const may = { create: managers, update: managers }
/**
 * The const assertion keeps 'admin' and 'clipboard' as literal types instead of plain strings. The
 * list cards spread this first, so a property that a card sets itself would win.
 */
const menu = { for: managers, section: 'admin', icon: 'clipboard' } as const

/** What is done to assets again and again, before anything breaks. */
export const pmIntervals = join(intervalTypes, {
  kinds: [
    kind('Pm', 'maintenance', 'pms', {
      entityId: 321,
      title: 'PM',
      shownBy: ['name'],
      dispositions,
      may,
      fields: {
        name: text('Name', { required: true, column: true }),
        description: text('Description', { column: true }),
        parentPMId: lookUp('Includes', 'Pm', { opens: 'pm-details' }),
        dispositionId: disposition(),
      },
    }),
    kind('PmIntervalGroup', 'maintenance', 'pmIntervalGroups', {
      entityId: 322,
      title: 'PM Interval Group',
      shownBy: ['pmIntervalGroupName'],
      dispositions,
      may,
      fields: {
        pmIntervalGroupName: text('Name', { required: true, column: true }),
        pmId: lookUp('PM', 'Pm', { required: true, column: true, opens: 'pm-details' }),
        standardRepairId: lookUp('Standard Repair', 'StandardRepair', { opens: 'standard-repair-details' }),
        dispositionId: disposition(),
      },
    }),
    kind('PmInterval', 'maintenance', 'pmIntervals', {
      entityId: 323,
      title: 'PM Interval',
      shownBy: ['name'],
      references: referTo('PmIntervalTypeStandard', 'PmIntervalTypeAnnual', 'PmIntervalTypeFlexDate'),
      dispositions,
      may,
      fields: {
        name: text('Name', { required: true, column: true }),
        description: text('Description', { column: true }),
        pmIntervalGroupId: lookUp('Group', 'PmIntervalGroup', {
          required: true,
          column: true,
          opens: 'pm-interval-group-details',
        }),
        dispositionId: disposition(),
      },
    }),
  ],
  cards: [
    plainCard('pm-tree', 'PM Tree', 'PmTree', menu),
    listCard({
      ...menu,
      name: 'pms-list',
      title: 'PMs',
      lists: 'Pm',
      rows: [['name'], ['description'], ['disposition.dispositionName']],
      orderBy: 'name',
    }),
    listCard({
      ...menu,
      name: 'pm-interval-groups-list',
      title: 'PM Interval Groups',
      lists: 'PmIntervalGroup',
      rows: [['pmIntervalGroupName'], ['pm.name', 'disposition.dispositionName']],
      orderBy: 'pmIntervalGroupName',
    }),
    listCard({
      ...menu,
      name: 'pm-intervals-list',
      title: 'PM Intervals',
      lists: 'PmInterval',
      rows: [['name'], ['pmIntervalGroup.pmIntervalGroupName', 'disposition.dispositionName']],
      orderBy: 'name',
    }),
    detailsCard({
      for: managers,
      shows: 'Pm',
      title: 'PM',
      related: [
        {
          lists: 'PmIntervalGroup',
          title: 'Groups',
          by: 'pmId',
          rows: [['pmIntervalGroupName'], ['disposition.dispositionName']],
          orderBy: 'pmIntervalGroupName',
          inherits: ['pmId'],
        },
      ],
    }),
    detailsCard({
      for: managers,
      shows: 'PmIntervalGroup',
      title: 'PM Interval Group',
      related: [
        {
          lists: 'PmInterval',
          title: 'Intervals',
          by: 'pmIntervalGroupId',
          rows: [['name'], ['description', 'disposition.dispositionName']],
          orderBy: 'name',
          inherits: ['pmIntervalGroupId'],
        },
      ],
    }),
    detailsCard({
      for: managers,
      shows: 'PmInterval',
      title: 'PM Interval',
      // A new interval has no type to be saved with before this shows.
      blocks: [{ name: 'PmMetricTypeDetails', title: 'Interval Type', showAlways: true, lazyLoad: false }],
      more: {
        specificationsView: {
          name: 'PmMetricSpecifications',
          customSave: { processSave: 'processSave', postSave: 'postSave' },
        },
      },
    }),
  ],
  fill,
})
