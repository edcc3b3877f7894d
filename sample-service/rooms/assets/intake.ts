/*
 * Declares the vehicle intake as data: one kind with its fields, rules, rights and custom fields,
 * a list card and a details card for managers, and the function that seeds the first sheets. The
 * helpers from kind.ts turn a label and options into a field, and the constants above the
 * declaration supply the choices of some controls. Names tie the parts together: the cards refer
 * to the kind and its fields by text, and fillIntakes writes under the same field and custom field
 * names. A renamed field therefore has to be changed in shownBy, numbered, queries, rows and
 * orderBy as well, and in the seed.
 */
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  day,
  disposition,
  field,
  instant,
  kind,
  lookUp,
  managers,
  money,
  month,
  notes,
  now,
  number,
  photo,
  referTo,
  text,
  yesNo,
} from '../../definitions/kind.ts'
import { fittedPart, partMeasure } from '../inventory/partUsage.ts'
import { anyCode, componentCode } from '../maintenance/codes.ts'
import { region } from '../people/locations.ts'
import { fillIntakes } from './firstIntakes.ts'

/**
 * The call to field gives back a function that still takes the label and the options, so control
 * and value type are fixed here and the sheet adds the rest. For Fuel the choices come as plain
 * strings in control.data, unlike the objects that the lists below hold, and the stored value is
 * one of those strings, as with Diesel in the seed.
 */
const buttons = field('InputButtonGroup', 'string')
/**
 * The value is text, not a date or a number: the seed stores 09:30 for the handover. Time Spent is
 * also text but has a control of its own and holds a duration, such as 1:15.
 */
const time = field('InputTime', 'string')

/**
 * The Condition field names the key of these objects twice, as valueName and as displayValueName,
 * so what is stored is also what is shown. Scrap is in this list but not in the AllowedValue rule
 * of that field, which names New, Good and Fair. A new condition therefore has to be added in both
 * places to be offered and allowed.
 */
const conditions = ['New', 'Good', 'Fair', 'Scrap'].map((name) => ({ name }))
/**
 * These have the same shape as the conditions, but the Equipment control reads them through
 * resource, with value and text both set to name. Several can be chosen, and the seed stores them
 * as a list of names, First Aid Kit and Radio. Renaming an entry here leaves names in stored
 * sheets that no longer match a choice.
 */
const equipment = ['Beacon', 'First Aid Kit', 'Radio', 'Snow Plow', 'Toolbox', 'Winch'].map((name) => ({ name }))
/**
 * The radio group takes label and value pairs, and both are the same word here, so the stored text
 * can be read as it stands. Borrowed is listed although the SuppressedValue rule of the Ownership
 * field names it. The two places must keep the same spelling, or the rule would no longer refer to
 * this option. The seed uses Leased for its third vehicle and Bought for the others.
 */
const ownership = ['Bought', 'Leased', 'Borrowed'].map((label) => ({ label, value: label }))

/** The sheet that is filled in when a vehicle joins the fleet: it has a field for every control and every rule. */
export const intake: Feature = {
  kinds: [
    kind('VehicleIntake', 'assets', 'vehicleIntakes', {
      entityId: 301,
      shownBy: ['intakeNumber', 'manufacturerName', 'modelName'],
      numbered: { field: 'intakeNumber', prefix: 'VI-', after: 1000 },
      may: { create: ['manager'], update: ['manager'], delete: [] },
      customFields: {
        Equipment: 'Multiple Selection List',
        Sites: 'Multiple Selection List',
        Checks: 'Drop Down Selection',
        Replacements: 'Drop Down Selection',
        'Keys Kept At': 'Drop Down Selection',
        'Driver Training': 'Multiple Selection List',
        'Key Tag': 'Code 39 Barcode',
        'Asset Tag': 'Code 128 Barcode',
        'Engine Plate': 'Data Matrix Barcode',
        'Carton Label': 'Interleaved 2 of 5 Barcode',
        'Title Certificate': 'PDF 417 Barcode',
        'Data Sheet': 'QR Code',
        'Battery Label': 'UPC-A Barcode',
        'Bulb Label': 'UPC-E Barcode',
      },
      choices: {
        'Keys Kept At': ['Key Safe', 'Front Desk', 'Workshop'],
        'Driver Training': ['Air Brakes', 'Passengers', 'Trailer', 'Winter Driving'],
      },
      references: referTo('SystemCode', 'AssemblyCode'),
      dispositions: { Received: 'Open', Checked: 'Open', 'In the Fleet': 'Closed', Returned: 'Closed' },
      queries: { Damaged: [{ field: 'isDamaged', operator: 'eq', value: true }] },
      fields: {
        intakeNumber: field('InputLabel', 'string')('Sheet', {
          readonly: true,
          column: true,
          rules: { ReadOnly: true },
        }),
        photoDocumentId: photo('Photo'),
        dispositionId: disposition(),
        received: instant('Received', {
          required: true,
          column: true,
          initially: now,
          rules: { DateTimeMinimum: '2020-01-01' },
        }),
        siteId: lookUp('Site', 'Site', { required: true, column: true, opens: 'site-details' }),
        receivedById: lookUp('Received By', 'Person', { within: 'siteId' }),

        manufacturerName: text('Make', { required: true, column: true }),
        modelName: text('Model', { column: true, rules: { Required: true } }),
        modelYear: field('InputYearPlusOne', 'number')('Model Year', { required: true }),
        assetTypeId: lookUp('Type', 'AssetType', { required: true, rules: { SuppressedValue: [5] } }),
        vehicleIdentificationNumber: text('VIN', {
          required: true,
          control: { allowedRegExp: '/^[A-Z0-9]*$/', placeholder: 'Capital letters and digits' },
          rules: { StringMinimumLength: 11, StringMaximumLength: 17 },
        }),
        regionId: region('Registered In'),
        licensePlate: text('License Plate', { rules: { NotEquals: 'TEMP' } }),
        weightClass: field('InputAllowedCharacter', 'string')('Weight Class', {
          control: { allowedCharacters: ['1', '2', '3', '4', '5', '6', '7', '8'] },
        }),
        fuel: buttons('Fuel', { control: { data: ['Diesel', 'Gasoline', 'Electric'] } }),
        built: day('Built', { rules: { DateTimeMinimum: '1990-01-01', DateTimeMaximum: '2039-12-31' } }),
        firstRegistered: field('InputYear', 'number')('First Registered'),

        condition: field('InputDropDown', 'string')('Condition', {
          required: true,
          control: { data: conditions, valueName: 'name', displayValueName: 'name' },
          rules: { AllowedValue: ['New', 'Good', 'Fair'] },
        }),
        odometer: number('Odometer', { required: true, rules: { NumericMinimum: 0, NumericMaximum: 999_999 } }),
        engineHours: number('Engine Hours', { rules: { NumericMaximumDecimalPlaces: 1 } }),
        fuelLevel: number('Fuel Level (%)', { format: 'p', control: { min: 0, max: 100 } }),
        isDamaged: yesNo('Damaged'),
        damage: notes('Damage', {
          control: {
            rules: [{ name: 'requireWhen', parameters: { field: 'isDamaged', operator: 'eq', value: true } }],
          },
        }),
        Checks: field('InputBooleanDict', 'string')('Checks', {
          // This is a function, so each call makes an object of its own and ticking a box on one
          // sheet can't change the start of the next. The five keys are the checks themselves and
          // have to be the same as those that fillIntakes writes. All begin as false, so a check
          // counts as done only once somebody has ticked it.
          initially: () => ({ brakes: false, horn: false, lights: false, mirrors: false, tires: false }),
        }),
        Equipment: field('InputDropDown', 'string')('Equipment', {
          required: true,
          control: { multiple: true, resource: { data: equipment, value: 'name', text: 'name' } },
        }),
        Sites: field('InputMultiSelect', 'number')('Used At', {
          control: { resource: { service: 'sites', resource: 'sites', value: 'siteId', text: 'name' } },
        }),

        complaintId: field('InputComplaints', 'number')('Fault Found', { to: 'Complaint' }),
        faultyComponentCodeId: componentCode('Faulty Component'),
        componentCodeId: anyCode('Area Inspected'),
        taskId: lookUp('Prepared By', 'Task', { opens: 'task-details' }),
        partId: fittedPart('Part Fitted'),
        measureId: partMeasure('Measured In'),
        sparePartId: field('InputStandardRepairPart', 'number')('Spare Part Supplied', { to: 'Part' }),

        ownership: field('InputRadioGroup', 'string')('Ownership', {
          control: { options: ownership },
          rules: { SuppressedValue: ['Borrowed'] },
        }),
        purchaseOrder: text('Purchase Order', { rules: { StringStartsWith: 'PO-' } }),
        price: money('Price'),
        tradeIn: money('Trade-In', { control: { isCredit: true } }),
        ratePerMile: money('Rate per Mile', { format: 'c4' }),
        warrantyEnds: day('Warranty Ends'),
        inspectionMonth: month('Inspected Every'),
        annualDueTypeId: field('InputAnnualDueType', 'number')('Annual Inspection', { to: 'AnnualDueType' }),
        Replacements: field('InputAdvancedFilter', 'string')('Vehicles That Can Stand In', {
          control: {
            resource: {
              schema: 'asset',
              showFilter: true,
              showOrdering: true,
              showGrouping: true,
              showAggregates: true,
            },
          },
        }),
        replacesAssetId: lookUp('Replaces', 'Asset', { opens: 'asset-details' }),

        dealer: text('Dealer'),
        dealerEmail: text('Dealer E-Mail', { control: { inputSubType: 'email' }, rules: { StringContains: '@' } }),
        titleDocument: text('Title Document', {
          control: { placeholder: 'File name of the scan' },
          rules: { StringEndsWith: '.pdf' },
        }),
        handover: time('Handover'),
        timeSpent: field('InputHoursMinutes', 'string')('Time Spent'),
        keys: number('Keys', { format: 'n0', control: { min: 0 } }),
        remarks: notes('Remarks'),
        confirmation: text('Confirmation', {
          required: true,
          control: { placeholder: 'Write ACCEPTED' },
          rules: { Equals: 'ACCEPTED' },
        }),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'vehicleintakes-list',
      title: 'Vehicle Intakes',
      for: managers,
      section: 'admin',
      icon: 'clipboard',
      lists: 'VehicleIntake',
      rows: [['intakeNumber'], ['manufacturerName', 'modelName'], ['site.name', 'received']],
      orderBy: 'received',
      dir: 'desc',
    }),
    detailsCard({ for: managers, shows: 'VehicleIntake' }),
  ],
  fillLast: fillIntakes,
}
