/*
 * Defines checklists as ordered steps and records how far each task has come with them. A step
 * stands on its own and is tied to a list by an association that holds its position, so several
 * lists can share it. A list is tied to a task in the same way, and each step worked through on
 * that task gets a record that points to the association, not to the step. The fill adds the
 * definitions first; fillLast then attaches them to tasks, which it needs to find by that time.
 */
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, managers, notes, number, referTo, type Role, text, workshop } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'

/**
 * The type of each entry in lists has to be one of these, or the list is added with an undefined
 * type.
 */
const types = ['Task', 'Inspection']

/** What is looked at, and how. */
const steps = {
  'Brake Pads': 'At least 3 mm on each wheel.',
  'Brake Lines': 'Dry, and free of rust.',
  'Parking Brake': 'Holds on the ramp.',
  Lights: 'All of them, with a second person behind the vehicle.',
  Horn: 'Can be heard at the gate.',
  Tires: 'Tread and pressure, the spare one, too.',
}
/**
 * The names in asks are checked against steps by the compiler, and their order becomes the
 * position. The order of the lists counts as well: fillTasks takes the first two by their place.
 * 'Winter Inspection' shows a list without steps.
 */
const lists: Record<string, { type: string; asks: (keyof typeof steps)[] }> = {
  'Brake Check': { type: 'Task', asks: ['Brake Pads', 'Brake Lines', 'Parking Brake'] },
  'Before It Leaves': { type: 'Task', asks: ['Lights', 'Horn', 'Tires', 'Parking Brake'] },
  'Winter Inspection': { type: 'Inspection', asks: [] },
}

/**
 * Types and steps come first, since lists and associations need their keys.
 */
const fill = ({ add }: Records) => {
  // Remembers the key given to each type, so that lists can name their type in plain words.
  const typeIds = new Map(
    types.map((name) => [name, add('InteractiveListType', { interactiveListTypeName: name }).interactiveListTypeId]),
  )
  const stepIds = new Map(
    Object.entries(steps).map(([stepName, description]) => [stepName, add('Step', { stepName, description }).stepId]),
  )
  for (const [interactiveListName, { type, asks }] of Object.entries(lists)) {
    const list = { interactiveListName, interactiveListTypeId: typeIds.get(type), notes: null }
    const { interactiveListId } = add('InteractiveList', list)
    // Positions start at 1, the lowest that the ordinal field accepts. 'Parking Brake' is one step
    // with two associations: third in 'Brake Check', fourth in 'Before It Leaves'.
    asks.forEach((name, index) =>
      add('InteractiveListStepAssociation', { interactiveListId, stepId: stepIds.get(name), ordinal: index + 1 }),
    )
  }
}

/** Open work on brakes goes by the checklists. On the first vehicle somebody has begun. */
const fillTasks = (records: Records) => {
  const { all, add } = records
  // Minds upper case: a task named 'Replace brake pads' would count, one named 'Brake pads' would
  // not.
  const onBrakes = all('Task').filter(({ name }) => String(name).includes('brake'))
  // Tasks in progress come before requested ones, so the first of them is the one begun. If none
  // is in progress, a requested task takes its place; if there is neither, begun is undefined and
  // the next use of it throws.
  const [begun, ...others] = ['In Progress', 'Requested'].flatMap((state) =>
    onBrakes.filter((task) => task.dispositionId === dispositionId(records, 'Task', state)),
  )
  // Taken by position, 'Brake Check' and then 'Before It Leaves', which holds as long as records
  // come back in the order they were added.
  const [brakeCheck, lastCheck] = all('InteractiveList')
  // Attaches a list that is not completed; without a third argument it has not been started,
  // either.
  const attach = (taskId: unknown, interactiveListId: unknown, startDateTime: string | null = null) =>
    add('TaskInteractiveListAssociation', {
      taskId,
      interactiveListId,
      startDateTime,
      isCompleted: false,
      completedDateTime: null,
    })

  // Starts at the same time as the one step recorded below, so that the two agree.
  attach(begun.taskId, brakeCheck.interactiveListId, daysAgo(1, 15))
  attach(begun.taskId, lastCheck.interactiveListId)
  others.forEach(({ taskId }) => attach(taskId, brakeCheck.interactiveListId))
  // The first association is 'Brake Pads' in 'Brake Check', which is why the note gives
  // millimeters. The two other steps of that list get no record, in line with its isCompleted
  // being false. Where nobody is assigned to the task, personId is undefined.
  add('TaskInteractiveListStep', {
    taskId: begun.taskId,
    interactiveListStepAssociationId: all('InteractiveListStepAssociation')[0].interactiveListStepAssociationId,
    personId: all('PersonsTasks').find(({ taskId }) => taskId === begun.taskId)?.personId,
    startDateTime: daysAgo(1, 15),
    completedDateTime: daysAgo(1, 16),
    isCompleted: true,
    notes: 'Front left is at 4 mm.',
  })
}

/** The first vehicle to be serviced was looked over before it left. */
const fillServiced = ({ all, add, find }: Records) => {
  // Found by its exact name. If there is no such task, the lookups that follow yield undefined
  // instead of throwing.
  const task = all('Task').find(({ name }) => name === 'Change oil and filters')
  const list = all('InteractiveList').find(({ interactiveListName }) => interactiveListName === 'Before It Leaves')
  // The time of the report serves as both start and end, for the list as well as for its steps.
  const reported = find('WorkRequest', task?.workRequestId)?.timeReported
  // Spread into the list's record and into each step's, so that they share the task, the times and
  // the completed state.
  const work = { taskId: task?.taskId, startDateTime: reported, completedDateTime: reported, isCompleted: true }
  const { interactiveListId } = add('TaskInteractiveListAssociation', {
    ...work,
    interactiveListId: list?.interactiveListId,
  })
  const personId = all('PersonsTasks').find(({ taskId }) => taskId === work.taskId)?.personId
  // Hides the steps defined above: these are the associations of this one list, four for 'Before
  // It Leaves'.
  const steps = all('InteractiveListStepAssociation').filter((one) => one.interactiveListId === interactiveListId)
  // Each step gets a record, because the list itself is marked as completed.
  for (const { interactiveListStepAssociationId } of steps) {
    add('TaskInteractiveListStep', { ...work, interactiveListStepAssociationId, personId, notes: null })
  }
}

/**
 * These roles work through lists on a task. Taking a list off a task is left to managers.
 */
const workers: Role[] = ['technician', 'manager']

/** Steps to go through one by one: defined once, and worked through on each task. */
export const checklists: Feature = {
  kinds: [
    kind('InteractiveListType', 'interactivelists', 'interactiveListTypes', { shownBy: ['interactiveListTypeName'] }),
    kind('InteractiveList', 'interactivelists', 'interactiveLists', {
      entityId: 5,
      title: 'Checklist',
      shownBy: ['interactiveListName'],
      may: { create: ['manager'], update: ['manager'] },
      fields: {
        interactiveListName: text('Name', { required: true, column: true }),
        interactiveListTypeId: lookUp('Checklist Type', 'InteractiveListType', { required: true, column: true }),
        notes: notes('Notes'),
      },
    }),
    kind('Step', 'interactivelists', 'steps', {
      entityId: 309,
      shownBy: ['stepName'],
      may: { create: ['manager'], update: ['manager'] },
      fields: { stepName: text('Name', { required: true }), description: notes('Description') },
    }),
    kind('InteractiveListStepAssociation', 'interactivelists', 'interactiveListStepAssociations', {
      entityId: 306,
      title: 'Checklist Step',
      shownBy: ['step.stepName'],
      references: referTo('InteractiveList'),
      may: { create: ['manager'], update: ['manager'], delete: ['manager'] },
      fields: {
        ordinal: number('Position', { required: true, column: true, rules: { NumericMinimum: 1 } }),
        stepId: lookUp('Step', 'Step', { required: true, column: true, opens: 'step-details' }),
      },
    }),
    kind('TaskInteractiveListAssociation', 'maintenance', 'taskInteractiveListAssociations', {
      entityId: 343,
      title: 'Task Checklist',
      shownBy: ['interactiveList.interactiveListName'],
      references: referTo('Task'),
      may: { create: workers, update: workers, delete: ['manager'] },
      fields: { interactiveListId: lookUp('Checklist', 'InteractiveList', { required: true, column: true }) },
    }),
    kind('TaskInteractiveListStep', 'maintenance', 'taskInteractiveListSteps', {
      entityId: 310,
      references: referTo('Task', 'InteractiveListStepAssociation', 'Person'),
      may: { create: workers, update: workers },
      fields: { notes: notes('Notes') },
    }),
  ],
  cards: [
    listCard({
      name: 'interactive-lists-list',
      title: 'Checklists',
      for: managers,
      section: 'admin',
      icon: 'clipboard',
      lists: 'InteractiveList',
      details: 'checklist-details',
      rows: [['interactiveListName'], ['interactiveListType.interactiveListTypeName']],
      orderBy: 'interactiveListName',
    }),
    detailsCard({
      name: 'checklist-details',
      title: 'Checklist',
      for: managers,
      shows: 'InteractiveList',
      related: [
        {
          lists: 'InteractiveListStepAssociation',
          title: 'Steps',
          by: 'interactiveListId',
          rows: [['ordinal', 'step.stepName']],
          orderBy: 'ordinal',
          opens: 'checklist-step-details',
        },
      ],
      more: { specificationsView: 'ChecklistSpecifications' },
    }),
    detailsCard({
      name: 'task-checklist-details',
      title: 'Task Checklist',
      for: workshop,
      shows: 'TaskInteractiveListAssociation',
    }),
    detailsCard({
      name: 'checklist-step-details',
      title: 'Checklist Step',
      for: managers,
      shows: 'InteractiveListStepAssociation',
    }),
  ],
  fill,
  // Waits until the end because it reads tasks, work requests and assigned people, none of which
  // are added by the fill above. Both functions also need the lists from that fill.
  fillLast(records) {
    fillTasks(records)
    fillServiced(records)
  },
}
