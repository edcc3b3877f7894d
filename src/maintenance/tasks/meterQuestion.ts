import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'

/** What the person can answer when a task is done that comes again by the meter. */
interface MeterQuestion {
  meterName: string
  /** The last reading that counts, as it is handed back when it still holds. Missing for a meter that nobody has read. */
  currentReading?: DataRecord
  newReading: DataRecord
  /** The last reading was taken for this work order. */
  isForOrder: boolean
}

const METER = 'MeterAssociation.Meter.MeterTypeMeasure.Measure'

async function fetchLastReading(assetId: number, measureId: number) {
  const { data } = await ApiService.fetchItemList<DataRecord[]>('assets', 'meterreadings', {
    page: 1,
    amount: 1,
    orderBy: ['physicalMeterId', 'readingTime', 'reading'].map((field) => ({ field, dir: 'desc' })),
    filter: allOf(
      equals('physicalMeter.meterAssociation.meter.meterTypeMeasure.measureId', measureId),
      equals('physicalMeter.meterAssociation.assetId', assetId),
      { field: 'suspect', operator: 'neq', value: true },
    ),
    expands: [{ name: `PhysicalMeter.${METER}` }],
  })
  return data[0]
}

async function fetchUnreadMeter(assetId: number, measureId: number) {
  const { data } = await ApiService.fetchItemList<DataRecord[]>('assets', 'physicalmeters', {
    page: 1,
    amount: 1,
    orderBy: [{ field: 'physicalMeterId', dir: 'desc' }],
    filter: allOf(
      equals('meterAssociation.meter.meterTypeMeasure.measureId', measureId),
      equals('meterAssociation.assetId', assetId),
      equals('meterAssociation.disposition.status.name', 'Active'),
    ),
    expands: [{ name: METER }],
  })
  if (!data[0]) throw new Error('This Task needs a Meter Reading, but its Asset has no Meter for it.')
  return data[0]
}

async function fetchBlankReading() {
  const { data } = await ApiService.fetchNewItem<DataRecord>('assets', 'meterreadings')
  delete data.editMetadata
  return data
}

/** What was typed before a save that has failed. It says nothing of a device that has come since, and would count twice. */
function typedFor(physicalMeterId: number, entered: DataRecord) {
  const { meterReadingId, reading, readingTime } = entered
  return meterReadingId || entered.physicalMeterId !== physicalMeterId ? undefined : { reading, readingTime }
}

export async function readMeterQuestion(
  { assetId, pmInterval }: DataRecord,
  workOrderId?: number | null,
  /** The answer that was given before a save that has failed. */
  entered: DataRecord = {},
): Promise<MeterQuestion> {
  const { measureId } = pmInterval.pmIntervalTypeStandard
  const [last, blank] = await Promise.all([fetchLastReading(assetId, measureId), fetchBlankReading()])
  const { physicalMeter: meterOfLast, ...lastReading } = last ?? {}
  const physicalMeter = meterOfLast ?? (await fetchUnreadMeter(assetId, measureId))
  const { physicalMeterId, meterAssociationId, meterAssociation } = physicalMeter
  const { meterName, meterMethodId } = meterAssociation.meter

  const taken = { meterAssociationId, meterMethodId, workOrderId, personId: useUser().data?.personId }
  const reading = last?.reading ?? null
  delete lastReading.editMetadata
  return {
    meterName,
    currentReading: last && { ...lastReading, ...taken },
    newReading: {
      ...blank,
      ...taken,
      physicalMeterId,
      reading,
      suspect: false,
      ...typedFor(physicalMeterId, entered),
    },
    isForOrder: Boolean(workOrderId) && last?.workOrderId === workOrderId,
  }
}
