/*
 * Shows technicians the time they have worked, and gives the workshop a second details card for
 * the same TimeSegment kind. The time card starts from the usual details view and replaces its
 * title and schema with ones made here. That schema puts labels about the task before the fields
 * of the segment, and those labels read through the records that the card's expands bring along.
 */
import { detailsCard, listCard } from '../../definitions/card.ts'
import { schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import { is, type Kind, kindNamed, workshop } from '../../definitions/kind.ts'

/** What a time card says of a task. */
const taskFacts = {
  'task.name': 'Task',
  'task.workRequest.workOrder.workOrderIdentifier': 'Work Order',
  'task.workRequest.asset.primaryAssetIdentifier': 'Asset',
  'task.componentCode.assemblyCode.systemCode.code': 'System Code',
  'task.componentCode.assemblyCode.systemCode.description': 'System',
  'task.workAccomplishedCode.code': 'Work Accomplished Code',
  'task.workAccomplishedCode.name': 'Work Accomplished',
}

const timeCardSchema = (kinds: Kind[]) => {
  // Only the properties are taken out to be rebuilt; the rest of the schema passes through as it
  // is.
  const { properties, ...schema } = schemaOf(kindNamed('TimeSegment', kinds), kinds)
  // What isn't picked here is missing from the card, as showAllLaborers is.
  const { laborActivityId, startTime, endTime, duration, workDescription } = properties
  // The entry for "task.name" becomes a property with the title "Task" and the input type
  // InputLabel. A new path in taskFacts may also need a new entry in expands.
  const facts = Object.entries(taskFacts).map(([path, title]) => [path, { title, inputType: 'InputLabel' }])
  return {
    ...schema,
    properties: { ...Object.fromEntries(facts), laborActivityId, startTime, endTime, duration, workDescription },
  }
}

const timeCard = detailsCard({
  name: 'technician-time-card-details',
  title: 'Time Card Entry',
  for: ['technician', 'manager'],
  shows: 'TimeSegment',
  expands: [
    'Task.WorkRequest.WorkOrder',
    'Task.WorkRequest.Asset',
    'Task.ComponentCode.AssemblyCode.SystemCode',
    'Task.WorkAccomplishedCode',
  ],
  more: { specificationsView: 'TechnicianTimeCardDetails' },
})

/** When people have worked, and on what. */
export const timeCards: Feature = {
  cards: [
    listCard({
      name: 'technician-time-card-list',
      title: 'My Time Card',
      for: ['technician'],
      icon: 'mechanic_hours',
      lists: 'TimeSegment',
      details: timeCard.name,
      // People clock in and out instead.
      canAdd: false,
      rows: [
        ['task.name', 'laborActivity.name'],
        ['Start: startTime', 'End: endTime'],
      ],
      orderBy: 'startTime',
      dir: 'desc',
      where: [is('timeManager.personId', '@personId')],
    }),
    {
      ...timeCard,
      // The kinds are only at hand when the view is asked for, so the schema is built then. Title
      // and schema come after the spread so that they win over those of the standard view.
      view: (kinds) => ({ ...timeCard.view(kinds), title: timeCard.title, schema: timeCardSchema(kinds) }),
    },
    detailsCard({
      name: 'task-time-segment-details',
      title: 'Time Segment',
      for: workshop,
      shows: 'TimeSegment',
      fields: ['taskId', 'timeManagerId', 'showAllLaborers', 'startTime', 'endTime', 'duration', 'workDescription'],
      more: { specificationsView: 'TaskLaborSpecifications' },
    }),
  ],
}
