/*
 * Defines the asset and its types, the lists and the details screen that show them, and an action
 * that finds an asset's open work. When the data is filled, the drawings become asset types with
 * pictures first, and then each owned asset is added with references to its type, site,
 * disposition and template, followed by its custom values. The names used while filling must agree
 * with the templates, dispositions and custom fields declared in the feature. Blocks for costs,
 * maintenance, hours, warranties and associations come from their own modules and are only put in
 * place here.
 */
import type { Call } from '../../call.ts'
import { keepCustomValues } from '../../customFields.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  day,
  disposition,
  everyone,
  hasStatus,
  is,
  kind,
  lookUp,
  notes,
  number,
  photo,
  text,
  workshop,
} from '../../definitions/kind.ts'
import { relatedBlock } from '../../definitions/related.ts'
import { dispositionId } from '../../dispositions.ts'
import { existing } from '../../editing.ts'
import type { Records } from '../../records.ts'
import { templateId } from '../../templates.ts'
import { recurringCostsOfAsset } from '../accounting/recurringCosts.ts'
import { glBlock } from '../accounting/glSpecs.ts'
import { addPicture } from '../system/documents.ts'
import { anyCode, levelsAbove } from '../maintenance/codes.ts'
import { pmsOfAsset } from '../maintenance/pmAssignments.ts'
import { associationsOfAsset } from './associations.ts'
import { drawings } from './drawings.ts'
import { ownedAssets } from './models.ts'
import { hoursOfAsset } from './operationalHours.ts'
import { warrantiesOfAsset } from './warranties.ts'

/**
 * Both lists share these rows. A dotted path reads a field of the record referred to, such as the
 * name of the site.
 */
const assetRows = [
  ['primaryAssetIdentifier', 'name'],
  ['manufacturerName', 'modelName'],
  ['site.name', 'disposition.dispositionName'],
]

/**
 * The action objects are shared by the two lists, so a change to one shows up for drivers and
 * workshop alike.
 */
const reportProblem = { action: 'AddWorkRequest', icon: 'work_request' }
const startInspection = { action: 'StartNewInspection', icon: 'clipboard' }
const addMeterReading = { action: 'AddMeterReading', icon: 'meter_readings' }
/**
 * Only the drivers' own list offers this one.
 */
const addFuel = { action: 'addFuel', icon: 'fuel_items' }

/**
 * These are asset numbers as numbers, not the text kept in primaryAssetIdentifier, because fill
 * compares them before converting.
 */
const outOfService = [1105, 2301, 3302]

/**
 * The type is checked before the meter, so a fire engine is an emergency vehicle whatever its
 * meter counts. The names returned must exist among the templates of the Asset kind below.
 */
const templateOf = (type: string, meter: string) => {
  if (type === 'Fire Engine') return 'Emergency Vehicle'
  return meter === 'Hours' ? 'Machine' : 'Vehicle'
}

/**
 * Sites have to be there already, since each asset picks its site by position in that list, and a
 * position beyond its end would throw.
 */
const fill = (records: Records) => {
  const { add, all, kindNamed } = records
  const sites = all('Site')
  // Each drawing yields one AssetType and one picture, kept by type name so that assets of the
  // same type share both. This has to happen before the assets are added, as they refer to the
  // ids.
  const types = new Map(
    Object.entries(drawings).map(([type, drawing]) => [
      type,
      { assetTypeId: add('AssetType', { type }).assetTypeId, photo: addPicture(records, type, drawing) },
    ]),
  )

  for (const asset of ownedAssets) {
    const { assetId, type, number, age, meter } = asset
    // The plate, the winter tires and the radio call sign all hang on this: assets whose meter is
    // not an odometer get none of them.
    const isVehicle = meter === 'Odometer'
    // Take number 1105 with an age of 5 and an odometer: the plate is BWC 3315, the purchase lies
    // 5 * 360 + 55.25 = 1855.25 days back, the disposition is Out of Service, and the odd number
    // means no photo. The slice keeps the first ten characters of the purchase time, which leaves
    // the day.
    add('Asset', {
      assetId,
      primaryAssetIdentifier: String(number),
      secondaryAssetIdentifier: isVehicle ? `BWC ${number * 3}` : null,
      name: asset.name,
      assetTypeId: types.get(type)?.assetTypeId,
      siteId: sites[asset.site].siteId,
      manufacturerName: asset.manufacturerName,
      modelName: asset.modelName,
      modelYear: new Date().getFullYear() - age,
      purchaseDate: daysAgo(age * 360 + number / 20).slice(0, 10),
      dispositionId: dispositionId(records, 'Asset', outOfService.includes(number) ? 'Out of Service' : 'In Service'),
      templateId: templateId(records, templateOf(type, meter)),
      // Nobody has taken a photo of the others yet.
      photoDocumentId: number % 2 ? null : types.get(type)?.photo,
    })
    // The keys must match the names under customFields. The negative count of days puts the next
    // inspection 20 to 319 days ahead: for 1105, 12155 % 300 is 155, so it is due in 175 days.
    // Spreading false adds nothing, which leaves the call sign out for machines; a pickup with
    // that number gets P-1105.
    keepCustomValues(records, kindNamed('Asset'), assetId, {
      'Asset Tag': `BWC-${number}`,
      'Payload Tons': asset.payload,
      'Winter Tires': isVehicle && number % 2 === 1,
      'Replacement Value': asset.value,
      'Next Inspection': daysAgo(-20 - ((number * 11) % 300)),
      ...(isVehicle && { 'Radio Call Sign': `${type.charAt(0)}-${number}` }),
    })
  }
}

/** What must be closed before the asset leaves the fleet. */
const listOpenWork = (call: Call) => {
  // The asset is looked up first, and the filter then uses the id of the record found, not the one
  // from the path.
  const { assetId } = existing('Asset', call.place.id, call)
  // One filter serves both lists, so work orders and work requests alike need an assetId and a
  // disposition whose status is Open.
  const filter = { logic: 'and', filters: [is('assetId', assetId), hasStatus('Open')] }
  // This only reads. Closing what it finds is left to whoever asked, and two empty lists mean that
  // no open work was found.
  const openOnes = (kind: string) => call.fleet.records.list(kind, { filter }, call.clock).data
  return { openWorkOrders: openOnes('WorkOrder'), openWorkRequests: openOnes('WorkRequest') }
}

/**
 * Template names are also used by templateOf and by the Machines query, so renaming one means
 * changing it there too. An emergency vehicle brings one empty personsAssets entry, which
 * collections ties to DriverAssignment. The year in Older Than Five Years is worked out once, when
 * the module loads: in 2030 it selects active assets with a model year before 2025. Out of Service
 * still counts as Active, so such assets stay in that query.
 */
export const assets: Feature = {
  kinds: [
    kind('AssetType', 'assets', 'assetTypes', { shownBy: ['type'] }),
    kind('Asset', 'assets', 'assets', {
      entityId: 1,
      shownBy: ['primaryAssetIdentifier', 'name'],
      // All templates are derived from the first one, from which itself no asset is made.
      templates: {
        Asset: { closed: true },
        Vehicle: { under: 'Asset' },
        'Emergency Vehicle': {
          under: 'Vehicle',
          presets: { notes: 'Check lights and siren before every shift.' },
          brings: { personsAssets: [{}] },
        },
        'Leased Vehicle': { under: 'Vehicle', closed: true },
        Machine: { under: 'Asset', hides: ['secondaryAssetIdentifier'] },
      },
      collections: { personsAssets: 'DriverAssignment' },
      queries: {
        'Out of Service': [is('disposition.dispositionName', 'Out of Service')],
        'Older Than Five Years': [
          { field: 'modelYear', operator: 'lt', value: new Date().getFullYear() - 5 },
          hasStatus('Active'),
        ],
        Machines: [is('template.templateName', 'Machine')],
      },
      customFields: {
        'Asset Tag': 'Code 128 Barcode',
        'Radio Call Sign': 'Plain Text',
        'Payload Tons': 'Numeric',
        'Winter Tires': 'Boolean',
        'Replacement Value': 'Cost or Rate',
        'Next Inspection': 'Date and/or Time',
      },
      dispositions: { 'In Service': 'Active', 'Out of Service': 'Active', Inactive: 'Inactive' },
      may: { create: ['manager'], update: ['technician', 'manager'] },
      fields: {
        photoDocumentId: photo('Photo'),
        primaryAssetIdentifier: text('Asset', { required: true, column: true }),
        secondaryAssetIdentifier: text('License Plate', { column: true }),
        name: text('Name', { required: true, column: true }),
        dispositionId: disposition(),
        assetTypeId: lookUp('Type', 'AssetType', { required: true, column: true }),
        partTypeId: lookUp('Fuel Type', 'PartType'),
        siteId: lookUp('Site', 'Site', { required: true, column: true }),
        manufacturerName: text('Make', { column: true }),
        modelName: text('Model', { column: true }),
        modelYear: number('Year', { column: true }),
        purchaseDate: day('Purchased', { column: true }),
        ...levelsAbove,
        // Where to look first.
        componentCodeId: anyCode('Known Weak Point'),
        notes: notes('Notes'),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'my-assets',
      title: 'My Assets',
      for: ['driver'],
      icon: 'car',
      favorite: true,
      lists: 'Asset',
      rows: assetRows,
      orderBy: 'primaryAssetIdentifier',
      where: [is('presentDrivers.personId', '@personId')],
      actions: [reportProblem, startInspection, addMeterReading, addFuel],
    }),
    listCard({
      name: 'assets-list',
      title: 'Assets',
      for: workshop,
      icon: 'unit_explorer',
      favorite: true,
      lists: 'Asset',
      rows: assetRows,
      orderBy: 'primaryAssetIdentifier',
      actions: [reportProblem, startInspection, addMeterReading],
    }),
    detailsCard({
      for: everyone,
      shows: 'Asset',
      first: [{ name: 'MeterReadings', title: 'Meter Readings' }],
      blocks: [
        { name: 'FuelUsage', title: 'Fuel Usage' },
        { name: 'FluidUsage', title: 'Fluid Usage' },
        { name: 'AssetPmCheckpoint', title: 'PM Status' },
        relatedBlock({
          lists: 'MeterAssociation',
          title: 'Fitted Meters',
          by: 'assetId',
          rows: [['meter.meterName'], ['disposition.dispositionName']],
          orderBy: 'meter.meterName',
        }),
        { name: 'AssetWorkHistoryDetails', title: 'Work History' },
        { name: 'BarcodesList', title: 'Identifiers' },
        glBlock,
        { name: 'DocumentList', title: 'Documents' },
        recurringCostsOfAsset,
        ...associationsOfAsset,
      ],
      related: [
        {
          lists: 'DriverAssignment',
          title: 'Drivers',
          by: 'assetId',
          rows: [
            ['person.firstName', 'person.lastName'],
            ['From: startTime', 'Until: stopTime'],
          ],
          orderBy: 'startTime',
          dir: 'desc',
        },
        pmsOfAsset,
        hoursOfAsset,
        warrantiesOfAsset,
        {
          lists: 'WorkOrder',
          by: 'assetId',
          rows: [['workOrderIdentifier'], ['dateTimeCreated', 'disposition.dispositionName']],
          orderBy: 'dateTimeCreated',
          dir: 'desc',
        },
        {
          lists: 'WorkRequest',
          by: 'assetId',
          rows: [['workRequestName'], ['description'], ['timeReported', 'disposition.dispositionName']],
          orderBy: 'timeReported',
          dir: 'desc',
        },
        {
          lists: 'AssetInteractiveList',
          title: 'Inspection Checklists',
          by: 'assetId',
          orderBy: 'interactiveList.interactiveListName',
          opens: 'inspection-checklist-details',
        },
      ],
      commands: [{ name: 'StartNewInspection' }],
      more: { specificationsView: { name: 'AssetSpecifications', customSave: { preSave: 'preSave' } } },
    }),
  ],
  actions: { 'GET assets/assets/:id/openmaintenance': listOpenWork },
  fill,
}
