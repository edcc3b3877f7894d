/*
 * Fills the sample assets: meters and asset types first, then each owned asset with its meter, a
 * year of weekly readings and its custom values, and finally the drivers assigned to vehicles. The
 * ids of meters and types are kept in maps by name, because the assets refer to them. Sites and
 * people have to be in the records beforehand, since assets take their site by position and
 * readings are credited to a person.
 */
import { keepCustomValues } from '../customFields.ts'
import { dispositionId } from '../dispositions.ts'
import { showReading } from '../meters.ts'
import type { Records } from '../records.ts'
import { templateId } from '../templates.ts'
import { ownedAssets } from './models.ts'
import { addPicture, drawings } from './pictures.ts'
import { daysAgo } from './time.ts'

/**
 * These are the numbers painted on the assets, not their assetId.
 */
const outOfService = [1105, 2301, 3302]

/** One reading a week for a year. */
const addReadings = (records: Records, meterAssociationId: unknown, total: number, aYear: number, day: number) => {
  const people = records.all('Person').filter(({ isDriver, isTechnician }) => isDriver || isTechnician)
  // Counts down so that readings are added oldest first and the newest is the last one handed to
  // showReading.
  for (let week = 51; week >= 0; week--) {
    // Spreads the year's use evenly and ends at the total. With a total of 52,000 and 5,200 a
    // year, the first reading is 46,900, and each week adds 100.
    const reading = Math.round(total - (week * aYear) / 52)
    const readingTime = daysAgo(week * 7 + day)
    const { personId } = people[(week + day) % people.length]
    const fields = { meterAssociationId, reading, lifeTotal: reading, readingTime, personId }
    // For a whole total at most one of the 52 readings is marked suspect, as 97 is more than the
    // number of weeks.
    showReading(records, records.add('MeterReading', { ...fields, suspect: (total + week) % 97 === 0 }))
  }
}

/**
 * The type is tested before the meter, so a fire engine never becomes an ordinary Vehicle,
 * whatever its meter.
 */
const templateOf = (type: string, meter: string) => {
  if (type === 'Fire Engine') return 'Emergency Vehicle'
  return meter === 'Hours' ? 'Machine' : 'Vehicle'
}

export const fillAssets = (records: Records) => {
  const { add, all, kindNamed } = records
  const sites = all('Site')
  const meters = new Map(['Odometer', 'Hours'].map((meterName) => [meterName, add('Meter', { meterName }).meterId]))
  // One picture is stored for each type and shared by the assets that show it.
  const types = new Map(
    Object.entries(drawings).map(([type, drawing]) => [
      type,
      { assetTypeId: add('AssetType', { type }).assetTypeId, photo: addPicture(records, type, drawing) },
    ]),
  )

  for (const asset of ownedAssets) {
    const { assetId, type, number, age, meter, use } = asset
    const isVehicle = meter === 'Odometer'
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
      notes: null,
      templateId: templateId(records, templateOf(type, meter)),
      // Nobody has taken one of the others yet.
      photoDocumentId: number % 2 ? null : types.get(type)?.photo,
    })
    const { meterAssociationId } = add('MeterAssociation', { assetId, meterId: meters.get(meter) })
    // The total assumes steady use since the asset was new: 4 years at 12,000 give 48,000. The
    // last argument is 1 to 6, so the newest reading is never from today and assets are read on
    // different days.
    addReadings(records, meterAssociationId, age * use, use, 1 + (number % 6))
    // The negative count puts the inspection 20 to 319 days ahead; number 2103 gets 53. Spreading
    // false adds nothing, so machines have no call sign at all.
    keepCustomValues(records, kindNamed('Asset'), assetId, {
      'Asset Tag': `BWC-${number}`,
      'Payload Tons': asset.payload,
      'Winter Tires': isVehicle && number % 2 === 1,
      'Replacement Value': asset.value,
      'Next Inspection': daysAgo(-20 - ((number * 11) % 300)),
      ...(isVehicle && { 'Radio Call Sign': `${type.charAt(0)}-${number}` }),
    })
  }

  // Drivers share the ordinary vehicles of their site.
  const vehicles = all('Asset').filter((asset) => asset.templateId === templateId(records, 'Vehicle'))
  // Goes by template, which leaves out fire engines and machines. A driver gets a row for each
  // matching vehicle at the site, with no end time.
  for (const { personId, siteId } of all('Person').filter(({ isDriver }) => isDriver)) {
    for (const { assetId } of vehicles.filter((vehicle) => vehicle.siteId === siteId)) {
      add('DriverAssignment', { personId, assetId, startTime: daysAgo(30 + Number(assetId)), stopTime: null })
    }
  }
}
