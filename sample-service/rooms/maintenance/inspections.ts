/*
 * Keeps track of vehicle inspections: which checklists an asset is gone over by, the inspections
 * made with them, and the steps of each inspection. A POST action checks the pair of asset and
 * checklist, creates the inspection and gives it step rows of its own through addSteps, which the
 * sample inspections go through too. Defects are counted from those step rows. Filling has two
 * stages: the checklists come first, and the assignments and sample inspections follow, since they
 * read assets, people and checklists that must be stored by then.
 */
import { asRecord, type Call } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  everyone,
  instant,
  kind,
  lookUp,
  managers,
  notes,
  number,
  referTo,
  type Sources,
  text,
} from '../../definitions/kind.ts'
import { answer, create } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { templateId } from '../../templates.ts'

/**
 * The keys become step names, and both the checklists and the sample defects refer to steps by
 * them, so a key renamed here has to be renamed there too.
 */
const steps = {
  Battery: 'At least 12.4 volts, terminals clean.',
  Coolant: 'Good for 35 degrees below zero.',
  Wipers: 'Whole blades, and a washer that does not freeze.',
  Heater: 'Clears the windshield within five minutes.',
  Mirrors: 'Whole, clean, and set for the driver.',
  Leaks: 'Nothing on the ground where it stood.',
}

/** Some of the steps are those of the workshop's own checklists. The last list has yet to be written. */
const lists: Record<string, string[]> = {
  'Winter Inspection': ['Battery', 'Coolant', 'Wipers', 'Heater', 'Tires'],
  'Before the First Trip': ['Lights', 'Mirrors', 'Tires', 'Leaks'],
  'Summer Inspection': [],
}

/**
 * Steps go in before the checklists, because the associations need their ids. Steps and
 * associations are added without looking for earlier ones, so a second run on the same records
 * would double them.
 */
const fillChecklists = ({ all, add }: Records) => {
  for (const [stepName, description] of Object.entries(steps)) add('Step', { stepName, description })
  // Read back from the records, not from the constant above, so that Tires and Lights are found as
  // well if they were stored earlier. A name that is not stored gives an undefined stepId.
  const stepIds = new Map(all('Step').map(({ stepName, stepId }) => [stepName, stepId]))
  const type = all('InteractiveListType').find((one) => one.interactiveListTypeName === 'Inspection')

  for (const [interactiveListName, asks] of Object.entries(lists)) {
    // A checklist already stored under this name is reused and gains these steps; otherwise a new
    // one is added.
    const { interactiveListId } =
      all('InteractiveList').find((list) => list.interactiveListName === interactiveListName) ??
      add('InteractiveList', { interactiveListName, interactiveListTypeId: type?.interactiveListTypeId, notes: null })
    // Ordinals count from 1: Wipers, at index 2 of the winter list, gets 3. They carry the order
    // that addSteps sorts by. An empty list adds nothing.
    asks.forEach((name, index) =>
      add('InteractiveListStepAssociation', { interactiveListId, stepId: stepIds.get(name), ordinal: index + 1 }),
    )
  }
}

/** Whatever drives on roads is inspected; machines are not. */
const assignChecklists = (records: Records) => {
  // Pairs each asset of the two road templates with each checklist that has steps. Both assets and
  // checklists must be stored before this runs.
  const { all, add } = records
  const onRoads = ['Vehicle', 'Emergency Vehicle'].map((name) => templateId(records, name))
  // A checklist whose name is not in the constant gives undefined here, and Summer Inspection
  // gives a length of 0, so both drop out. An assignment to a checklist without steps would lead
  // to inspections with nothing to do.
  const assigned = all('InteractiveList').filter((list) => lists[String(list.interactiveListName)]?.length)
  for (const { assetId } of all('Asset').filter((asset) => onRoads.includes(Number(asset.templateId)))) {
    for (const { interactiveListId } of assigned) add('AssetInteractiveList', { assetId, interactiveListId })
  }
}

/** Adds a row for each step of the checklist, which nobody has begun yet. */
const addSteps = ({ inspectionId, interactiveListId }: Row, { all, add }: Records) =>
  all('InteractiveListStepAssociation')
    .filter((association) => association.interactiveListId === interactiveListId)
    .sort((one, other) => Number(one.ordinal) - Number(other.ordinal))
    .map(({ stepId }) =>
      add('InspectionStep', {
        inspectionId,
        stepId,
        startedOn: null,
        startedByPerson: null,
        completedOn: null,
        completedByPerson: null,
        isDefective: false,
      }),
    )

/**
 * Takes the first person with this job title. If nobody has it the result is undefined, and the
 * inspection is stored without a manager.
 */
const fleetManagerId = ({ all }: Records) =>
  all('Person').find(({ jobTitle }) => jobTitle === 'Fleet Manager')?.personId

/** How many steps of each are done, and at which of them something was wrong. */
const first = [
  { list: 'Winter Inspection', days: 9, done: 5, defects: ['Battery', 'Wipers'] },
  { list: 'Before the First Trip', days: 1, done: 2, defects: [] },
  { list: 'Winter Inspection', days: 0, done: 0, defects: [] },
]

/**
 * Builds each sample inspection the way startInspection does, first the inspection and then its
 * steps, and afterwards marks the steps as far as the sample says. It reads the assignments, so
 * assignChecklists has to come before it.
 */
const fillInspections = (records: Records) => {
  const { all, add, find } = records
  // The first driver begins the steps and the second completes them. Two drivers must be stored,
  // because nameOf cannot take a name from undefined.
  const [driver, colleague] = all('Person').filter(({ isDriver }) => isDriver)
  const nameOf = ({ firstName, lastName }: Row) => ({ firstName, lastName })
  // An asset has one assignment row per checklist, so its id comes up more than once. The Set
  // keeps one of each, which puts the sample inspections on different assets.
  const inspected = [...new Set(all('AssetInteractiveList').map(({ assetId }) => assetId))]

  for (const [index, { list, days, done, defects }] of first.entries()) {
    const interactiveList = all('InteractiveList').find(({ interactiveListName }) => interactiveListName === list)
    // 5 of 5 steps make the first inspection complete. The others, with 2 of 4 and 0 of 5, stay
    // open, without a completion time and with 0 minutes.
    const isCompleted = done === lists[list].length
    const inspection = add('Inspection', {
      assetId: inspected[index],
      interactiveListId: interactiveList?.interactiveListId,
      latitude: 46.78,
      longitude: -92.1,
      completedOn: isCompleted ? daysAgo(days, 15) : null,
      durationMinutes: isCompleted ? 60 : 0,
      fleetManagerId: fleetManagerId(records),
    })
    // Whoever is at the next step has begun it.
    for (const [place, step] of addSteps(inspection, records).entries()) {
      // With 2 steps done, places 0, 1 and 2 are begun, and places 0 and 1 are completed below.
      // Testing done by itself matters when it is 0: place 0 would otherwise count as begun, since
      // 0 <= 0 holds.
      if (done && place <= done) Object.assign(step, { startedOn: daysAgo(days), startedByPerson: nameOf(driver) })
      if (place >= done) continue
      // The step row holds an id while the sample names its defects, so the name is looked up
      // first.
      const isDefective = defects.includes(String(find('Step', step.stepId)?.stepName))
      Object.assign(step, { completedOn: daysAgo(days, 15), completedByPerson: nameOf(colleague), isDefective })
    }
  }
}

/**
 * Joins inspections to their defective steps by id. In the sample data the first inspection gets
 * 2, for Battery and Wipers; an inspection without defects still gets a row, with 0.
 */
const defectCounts = ({ all }: Sources) =>
  all('Inspection').map(({ inspectionId }) => ({
    inspectionId,
    defectCount: all('InspectionStep').filter((step) => step.inspectionId === inspectionId && step.isDefective).length,
  }))

/**
 * Refuses before anything is stored, then creates the inspection, completes it and adds its steps.
 */
const startInspection = (call: Call) => {
  const { records } = call.fleet
  const { assetId, interactiveListId, latitude, longitude } = asRecord(call.body)
  // Both ids are compared without conversion, so an id sent as text does not match a stored
  // number.
  const isAssigned = records
    .all('AssetInteractiveList')
    .some((one) => one.assetId === assetId && one.interactiveListId === interactiveListId)
  if (!isAssigned) throw new Refusal(400, 'This asset is not inspected by this checklist.')
  // Of what was sent, only the position goes through create. The asset and checklist are set below
  // from the pair that has just been checked.
  const inspection = create('Inspection', { latitude, longitude }, call)
  // Nobody can change these once the inspection has begun.
  Object.assign(inspection, { assetId, interactiveListId, fleetManagerId: fleetManagerId(records) })
  // Has to follow the assignment above, because addSteps picks the steps by the interactiveListId
  // of the inspection.
  addSteps(inspection, records)
  return answer('Inspection', inspection, call)
}

/** The client fills it in, and sends it along. */
const filledIn = { control: { readonly: true } }
/** For a field that only inspections with defects have: the client lets it show. */
const forDefects = { control: { detailVisible: false } }

/** An asset gone over by a checklist: who has looked at what, and what was wrong. */
export const inspections: Feature = {
  kinds: [
    kind('AssetInteractiveList', 'assets', 'assetInteractiveLists', {
      entityId: 341,
      title: 'Inspection Checklist',
      shownBy: ['interactiveList.interactiveListName'],
      references: referTo('Asset'),
      may: { create: ['manager'], delete: ['manager'] },
      fields: { interactiveListId: lookUp('Checklist', 'InteractiveList', { required: true, column: true }) },
    }),
    kind('Inspection', 'maintenance', 'inspections', {
      entityId: 340,
      shownBy: ['interactiveList.interactiveListName', 'asset.primaryAssetIdentifier'],
      references: { fleetManagerId: 'Person' },
      may: { create: ['driver', 'technician', 'manager'], update: ['technician', 'manager'] },
      fields: {
        interactiveListId: lookUp('Checklist', 'InteractiveList', { readonly: true, column: true }),
        assetId: lookUp('Asset', 'Asset', { readonly: true, column: true, opens: 'asset-details' }),
        fleetManagerName: text('Fleet Manager', filledIn),
        completedOn: instant('Completed', { readonly: true, column: true }),
        durationMinutes: number('Minutes', { readonly: true }),
        defectCount: number('Defects', filledIn),
        defectRepairStatement: notes('Repair Statement', forDefects),
        defectRemediationSignaturePersonId: lookUp('Signed By', 'Person', forDefects),
      },
    }),
    kind('InspectionStep', 'maintenance', 'inspectionSteps', { references: referTo('Inspection', 'Step') }),
    kind('InspectionWithDefectCount', 'maintenance', 'inspectionsWithDefectCount', {
      key: 'inspectionId',
      figures: defectCounts,
    }),
    kind('InspectionSelectedAsset', 'maintenance', 'inspectionSelectedAssets', {
      schema: 'inspection-selected-asset-schema',
      fields: {
        primaryAssetIdentifier: text('Asset'),
        type: text('Type'),
        site: text('Site'),
        organizationalUnit: text('Organizational Unit'),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'inspections-list',
      title: 'Inspections',
      for: everyone,
      icon: 'clipboard',
      lists: 'Inspection',
      // Inspections are started from their assets.
      canAdd: false,
      rows: [
        ['interactiveList.interactiveListName'],
        ['asset.primaryAssetIdentifier', 'asset.name'],
        ['Completed: completedOn'],
      ],
      orderBy: 'inspectionId',
      dir: 'desc',
    }),
    detailsCard({
      for: everyone,
      shows: 'Inspection',
      first: [{ name: 'InspectionChecklist', title: 'Steps' }],
      expands: ['Asset.AssetType', 'Asset.Site.OrganizationalUnit', 'FleetManager'],
      more: { specificationsView: 'InspectionSpecifications' },
    }),
    detailsCard({
      name: 'inspection-checklist-details',
      title: 'Inspection Checklist',
      for: managers,
      shows: 'AssetInteractiveList',
    }),
  ],
  actions: { 'POST maintenance/inspections/startinspection': startInspection },
  fill: fillChecklists,
  // The order matters: the sample inspections take their assets from the assignments made just
  // before.
  fillLast(records) {
    assignChecklists(records)
    fillInspections(records)
  },
}
