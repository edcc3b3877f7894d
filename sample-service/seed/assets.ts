import { keepCustomValues } from '../customFields.ts'
import { dispositionId } from '../dispositions.ts'
import { showReading } from '../meters.ts'
import type { Records } from '../records.ts'
import { templateId } from '../templates.ts'
import { addPicture, drawVehicle } from './pictures.ts'
import { daysAgo } from './time.ts'

/** Type, make, model, first asset number, what the asset's use is counted in, and what it does. */
const models = [
  ['Pickup', 'Dunmere', 'Badger 20', 1100, 'Odometer', 'Road Crew Pickup'],
  ['Van', 'Dunmere', 'Heron L', 1200, 'Odometer', 'Delivery Van'],
  ['Bus', 'Varnholt', 'Ibis 44', 2100, 'Odometer', 'Line Bus'],
  ['Dump Truck', 'Varnholt', 'Bison 8x4', 2200, 'Odometer', 'Gravel Truck'],
  ['Fire Engine', 'Ockley', 'Salamander', 2300, 'Odometer', 'First Response Engine'],
  ['Excavator', 'Brasswick', 'Mole 210', 3100, 'Hours', 'Trench Excavator'],
  ['Wheel Loader', 'Brasswick', 'Marmot 5', 3200, 'Hours', 'Yard Loader'],
  ['Mower', 'Corvane', 'Meadow 72', 3300, 'Hours', 'Park Mower'],
] as const
const ofEachModel = 5
const colors = ['#00346c', '#c8102e', '#e0a100', '#2e7d32']

/** One reading a week for a year. */
const addReadings = (records: Records, meterAssociationId: unknown, total: number, aYear: number, day: number) => {
  for (let week = 51; week >= 0; week--) {
    const reading = Math.round(total - (week * aYear) / 52)
    const readingTime = daysAgo(week * 7 + day)
    const personId = 1 + ((week + day) % records.all('Person').length)
    const fields = { meterAssociationId, reading, lifeTotal: reading, readingTime, personId }
    showReading(records, records.add('MeterReading', { ...fields, suspect: (total + week) % 97 === 0 }))
  }
}

export const fillAssets = (records: Records) => {
  const { add, all, kindNamed } = records
  const sites = all('Site').length
  const meters = new Map(['Odometer', 'Hours'].map((meterName) => [meterName, add('Meter', { meterName }).meterId]))

  models.forEach(([type, manufacturerName, modelName, firstNumber, meter, description], model) => {
    const { assetTypeId } = add('AssetType', { type })
    const photo = addPicture(records, type, drawVehicle(colors[model % colors.length], 34, 14 + ((model * 11) % 32)))
    for (let index = 0; index < ofEachModel; index++) {
      const number = firstNumber + index + 1
      const state = number % 13 === 0 ? 'Out of Service' : number % 17 === 0 ? 'Inactive' : 'In Service'
      const age = 1 + ((model + index * 2) % 9)
      const { assetId } = add('Asset', {
        primaryAssetIdentifier: String(number),
        secondaryAssetIdentifier: meter === 'Odometer' ? `BWC ${number * 3}` : null,
        description,
        assetTypeId,
        siteId: ((model + index) % sites) + 1,
        manufacturerName,
        modelName,
        modelYear: new Date().getFullYear() - age,
        purchaseDate: daysAgo(age * 360 + number / 20).slice(0, 10),
        dispositionId: dispositionId(records, 'Asset', state),
        notes: null,
        templateId: templateId(records, meter === 'Hours' ? 'Machine' : 'Vehicle'),
        // Nobody has taken one of the others yet.
        photoDocumentId: index % 2 ? photo : null,
      })
      const { meterAssociationId } = add('MeterAssociation', { assetId, meterId: meters.get(meter) })
      const aYear = meter === 'Odometer' ? 11_300 + number : 480 + (number % 50)
      addReadings(records, meterAssociationId, age * aYear, aYear, 1 + (number % 6))
      keepCustomValues(records, kindNamed('Asset'), assetId, {
        'Asset Tag': `BWC-${number}`,
        'Payload Tons': 0.5 + model * 1.5,
        'Winter Tires': meter === 'Odometer' && index % 2 === 0,
        'Replacement Value': 28_000 + model * 21_500 + index * 750,
        'Next Inspection': daysAgo(-20 - ((number * 11) % 300)),
        ...(meter === 'Odometer' && { 'Radio Call Sign': `${type.charAt(0)}-${number}` }),
      })
    }
  })

  const drivers = all('Person').filter(({ isDriver }) => isDriver)
  all('Asset').forEach(({ assetId }, index) => {
    if (index % 3) return
    const { personId } = drivers[(index / 3) % drivers.length]
    add('DriverAssignment', { personId, assetId, startTime: daysAgo(30 + index), stopTime: null })
  })
}
