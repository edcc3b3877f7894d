import { dispositionId } from '../dispositions.ts'
import type { Records } from '../records.ts'
import { templateId } from './reference.ts'
import { daysAgo } from './time.ts'

/** Type, make, model, first asset number, and what the asset's use is counted in. */
const models = [
  ['Pickup', 'Dunmere', 'Badger 20', 1100, 'Odometer'],
  ['Van', 'Dunmere', 'Heron L', 1200, 'Odometer'],
  ['Bus', 'Varnholt', 'Ibis 44', 2100, 'Odometer'],
  ['Dump Truck', 'Varnholt', 'Bison 8x4', 2200, 'Odometer'],
  ['Fire Engine', 'Ockley', 'Salamander', 2300, 'Odometer'],
  ['Excavator', 'Brasswick', 'Mole 210', 3100, 'Hours'],
  ['Wheel Loader', 'Brasswick', 'Marmot 5', 3200, 'Hours'],
  ['Mower', 'Corvane', 'Meadow 72', 3300, 'Hours'],
] as const
const ofEachModel = 5

/** Keeps the reading; lists of assets show the newest one of each meter as columns of their own. */
const addReading = (records: Records, association: number, reading: number, readingTime: string) => {
  const { assetId, meterId } = records.find('MeterAssociation', association) ?? {}
  const column = records.find('Meter', meterId)?.meterName
  const asset = records.find('Asset', assetId)
  const fields = { meterAssociationId: association, reading, lifeTotal: reading, readingTime, suspect: false }
  records.add('MeterReading', fields)
  if (asset) Object.assign(asset, { [`${column}_Reading`]: reading, [`${column}_Last_Updated`]: readingTime })
}

export const fillAssets = (records: Records) => {
  const { add, all, kindNamed } = records
  const sites = all('Site').length
  // A fleet can add fields of its own to every kind of record.
  const fieldTypeId = all('FieldType').find(({ fieldTypeName }) => fieldTypeName === 'Plain Text')?.fieldTypeId
  add('CustomField', { customFieldName: 'Radio Call Sign', entityId: kindNamed('Asset').entityId, fieldTypeId })
  const meters = new Map(['Odometer', 'Hours'].map((meterName) => [meterName, add('Meter', { meterName }).meterId]))

  models.forEach(([type, manufacturerName, modelName, firstNumber, meter], model) => {
    const { assetTypeId } = add('AssetType', { type })
    for (let index = 0; index < ofEachModel; index++) {
      const number = firstNumber + index + 1
      const state = number % 13 === 0 ? 'Out of Service' : number % 17 === 0 ? 'Inactive' : 'In Service'
      const age = 1 + ((model + index * 2) % 9)
      const { assetId } = add('Asset', {
        primaryAssetIdentifier: String(number),
        secondaryAssetIdentifier: meter === 'Odometer' ? `BWC ${number * 3}` : null,
        description: `${manufacturerName} ${modelName}`,
        assetTypeId,
        siteId: ((model + index) % sites) + 1,
        manufacturerName,
        modelName,
        modelYear: new Date().getFullYear() - age,
        purchaseDate: daysAgo(age * 360 + number / 20).slice(0, 10),
        dispositionId: dispositionId(records, 'Asset', state),
        notes: null,
        templateId: templateId(records, meter === 'Hours' ? 'Machine' : 'Vehicle'),
        photoDocumentId: null,
      })
      const { meterAssociationId } = add('MeterAssociation', { assetId, meterId: meters.get(meter) })
      const aYear = meter === 'Odometer' ? 11_300 + number : 480 + (number % 50)
      addReading(records, Number(meterAssociationId), age * aYear, daysAgo(number % 20))
    }
  })

  const drivers = all('Person').filter(({ isDriver }) => isDriver)
  all('Asset').forEach(({ assetId }, index) => {
    if (index % 3) return
    const { personId } = drivers[(index / 3) % drivers.length]
    add('PersonsAssets', { personId, assetId, startTime: daysAgo(30 + index), stopTime: null })
  })
}
