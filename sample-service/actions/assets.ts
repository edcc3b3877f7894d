/*
 * Serves the meter readings of an asset, and adds a step to creating or updating a reading: the
 * row is written first, then passed to showReading, and then answered with.
 */
import type { Call } from '../call.ts'
import { answer, create, existing, update } from '../editing.ts'
import { showReading } from '../meters.ts'
import type { Row } from '../query.ts'
import { list } from '../resources.ts'

const withReadingShown = (reading: Row, call: Call) => {
  showReading(call.fleet.records, reading)
  return answer('MeterReading', reading, call)
}

export const assetActions: Record<string, (call: Call) => unknown> = {
  'GET assets/assets/:id/meterreadings': (call) => {
    const { records } = call.fleet
    const { assetId } = existing('Asset', call.place.id, call)
    // A reading names its meter association, not its asset, so the asset is found through that. A
    // reading whose association is gone belongs to none.
    const isOfAsset = ({ meterAssociationId }: Row) =>
      records.find('MeterAssociation', meterAssociationId)?.assetId === assetId
    return list('MeterReading', call, records.all('MeterReading').filter(isOfAsset))
  },
  'POST assets/meterreadings/create': (call) => withReadingShown(create('MeterReading', call.body, call), call),
  'PUT assets/meterreadings/:id/update': (call) =>
    withReadingShown(update('MeterReading', call.place.id, call.body, call), call),
}
