/*
 * Seeds three vehicle intakes, one for each row of vehicles, each with its custom field values.
 * The row gives the fixed facts and its index drives the rest, so dates, numbers and labels differ
 * from row to row in steady steps. The second row is the damaged one. Parts, part usages, choice
 * values and assets are looked up in records, so those must be filled before fillIntakes runs.
 */
import { keepCustomValues } from '../../customFields.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'
import { daysAgo } from '../../daysAgo.ts'
import { codesOf } from '../maintenance/codes.ts'
import { regionId } from '../people/locations.ts'

/** Make, model, asset type, site, who received it there, and its price. */
const vehicles = [
  ['Dunmere', 'Badger 20', 1, 1, 3, 46_250],
  ['Dunmere', 'Heron L', 2, 2, 1, 58_400.5],
  ['Varnholt', 'Ibis 44', 3, 3, 5, 471_900],
] as const

const alike = (assetTypeId: number) => ({
  operation: {
    filter: { logic: 'and', filters: [{ field: 'assetTypeId', operator: 'eq', value: assetTypeId }] },
    orderBy: [{ field: 'modelYear', dir: 'desc' }],
    groupBy: [],
    aggregates: [],
  },
})

/**
 * The index does most of the work: received is 40, 28 and 16 days ago, and fuelLevel is 0.75, 0.5
 * and 0.25. The results must also suit the rules in intake.ts. The first VIN, for example, comes
 * out as 7BWDU44C0X104410, 16 characters where 11 to 17 are asked for.
 */
export const fillIntakes = (records: Records) => {
  const thisYear = new Date().getFullYear()
  // Takes the first value with this text, whichever custom field it belongs to, and gives
  // undefined when there is none.
  const choice = (name: string) =>
    records.all('AvailableCustomFieldValue').find(({ value }) => value === name)?.availableCustomFieldValueId
  // Before it is driven, each gets fresh oil and a new filter.
  const { partId } = records.all('Part').find(({ description }) => String(description).startsWith('Oil Filter')) ?? {}
  // At least three usages of the filter are needed, because usages[index] is read below without a
  // check and a missing one would throw.
  const usages = records.all('TaskPartUsage').filter((usage) => usage.partId === partId)
  vehicles.forEach(([manufacturerName, modelName, assetTypeId, siteId, receivedById, price], index) => {
    // One flag keeps the faulty component, the complaint, the damage text, the trade-in and the
    // lights check in agreement.
    const isDamaged = index === 1
    const { vehicleIntakeId } = records.add('VehicleIntake', {
      dispositionId: dispositionId(records, 'VehicleIntake', 'Checked'),
      ...codesOf(records, ['Lubrication', 'Brakes', 'Seat Belt'][index]),
      faultyComponentCodeId: isDamaged ? codesOf(records, 'Door Lock').componentCodeId : null,
      complaintId: isDamaged ? 6 : null,
      regionId: regionId(records, index === 1 ? 'Manitoba' : 'Minnesota'),
      photoDocumentId: records.find('Asset', assetTypeId * 5 - 3)?.photoDocumentId,
      taskId: usages[index].taskId,
      partId,
      measureId: usages[index].measureId,
      sparePartId: partId,
      annualDueTypeId: index + 1,
      received: daysAgo(40 - index * 12, 15),
      siteId,
      receivedById,
      manufacturerName,
      modelName,
      modelYear: thisYear + 1 - index,
      assetTypeId,
      vehicleIdentificationNumber: `7BW${manufacturerName.slice(0, 2).toUpperCase()}44C${index}X10${4410 + index * 37}`,
      licensePlate: `BWC ${4400 + index}`,
      weightClass: String(2 + index * 2),
      fuel: index === 1 ? 'Electric' : 'Diesel',
      built: daysAgo(200 + index * 300).slice(0, 10),
      firstRegistered: thisYear - index,
      condition: index ? 'Good' : 'New',
      odometer: 12 + index * 18_400,
      engineHours: 1.5 + index * 620,
      fuelLevel: 0.75 - index * 0.25,
      isDamaged,
      damage: isDamaged ? 'Scratch on the left sliding door.' : null,
      ownership: index === 2 ? 'Leased' : 'Bought',
      purchaseOrder: `PO-${7310 + index}`,
      price,
      tradeIn: isDamaged ? -3_500 : null,
      ratePerMile: 0.4125 + index / 10,
      warrantyEnds: daysAgo(-700 + index * 100).slice(0, 10),
      inspectionMonth: 3 + index * 4,
      replacesAssetId: 4 + index * 5,
      dealer: 'Oakridge Commercial Vehicles',
      dealerEmail: 'fleet@oakridge.example',
      titleDocument: `title-${7310 + index}.pdf`,
      handover: '09:30',
      timeSpent: `1:${15 + index * 10}`,
      keys: 2,
      confirmation: 'ACCEPTED',
    })
    // The keys must match the names under customFields in intake.ts. Interleaved 2 of 5 takes an
    // even number of digits, which 10 and 7310 together give. The UPC values end in a check digit,
    // so changing one of their other digits alone makes them invalid.
    keepCustomValues(records, records.kindNamed('VehicleIntake'), vehicleIntakeId, {
      Checks: { brakes: true, horn: true, lights: !isDamaged, mirrors: true, tires: true },
      Equipment: ['First Aid Kit', 'Radio'],
      Sites: [siteId],
      Replacements: alike(assetTypeId),
      'Keys Kept At': choice('Key Safe'),
      'Driver Training': [choice('Air Brakes'), choice('Winter Driving')],
      'Key Tag': `KEY-${4400 + index}`,
      'Asset Tag': `BWC-${4400 + index}`,
      'Engine Plate': `${manufacturerName} E${7310 + index}`,
      'Carton Label': `10${7310 + index}`,
      'Title Certificate': `Title ${7310 + index}, ${manufacturerName} ${modelName}`,
      'Data Sheet': `https://oakridge.example/sheets/${7310 + index}`,
      'Battery Label': '712345678904',
      'Bulb Label': '01234565',
    })
  })
}
