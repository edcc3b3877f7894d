import type { Call } from '../call.ts'
import { answer, create, update } from '../editing.ts'
import { showReading } from '../meters.ts'
import type { Row } from '../query.ts'

const withReadingShown = (reading: Row, call: Call) => {
  showReading(call.fleet.records, reading)
  return answer('MeterReading', reading, call)
}

export const assetActions: Record<string, (call: Call) => unknown> = {
  'POST assets/meterreadings/create': (call) => withReadingShown(create('MeterReading', call.body, call), call),
  'PUT assets/meterreadings/:id/update': (call) =>
    withReadingShown(update('MeterReading', call.place.id, call.body, call), call),
}
