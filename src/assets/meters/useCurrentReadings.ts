import { watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { createLastLook } from '../../core/lastLook'
import type { DataRecord, QueryOperation } from '../../core/types'
import { useRecordRows } from '../../screens/blocks/useRecordRows'
import type { MeterAssociation, MeterReading } from './meterReading'

export interface ReadingsView {
  /** A field in which readings must agree with the record. */
  sourceValue?: string
}

interface Panel {
  /** Any record with the key of an asset. With that of a work order, too, the readings of orders come first. */
  readonly item: DataRecord
  readonly view: ReadingsView
}

interface FittedMeter {
  meterAssociation: MeterAssociation
  /** Missing while nobody has read the meter. */
  currentMeterReading?: MeterReading
}

const newestBy = (field: string) => [field, 'readingTime', 'reading'].map((name) => ({ field: name, dir: 'desc' }))

/** Finds readings that the service has not doubted, or that somebody has approved since. */
const trusted = {
  logic: 'or',
  filters: [{ field: 'suspect', operator: 'neq', value: true }, equals('suspectApproved', true)],
}

function currentReadingQuery({ item, view }: Panel, { assetId, meterId }: MeterAssociation): QueryOperation {
  const { sourceValue } = view
  const filter = allOf(
    equals('physicalMeter.meterAssociation.assetId', assetId),
    equals('physicalMeter.meterAssociation.meterId', meterId),
    // For a work order a suspect reading counts, too: people see there that it has been taken.
    ...(item.workOrderId ? [] : [trusted]),
    ...(sourceValue ? [equals(sourceValue, item[sourceValue])] : []),
  )
  return {
    page: 1,
    amount: 1,
    filter,
    orderBy: newestBy(item.workOrderId ? 'workOrderId' : 'physicalMeterId'),
    expands: [{ name: 'PhysicalMeter.MeterAssociation.Meter.MeterTypeMeasure.Measure' }],
  }
}

/** What a meter showed last, on whatever device. Resolves with nothing while nobody has read it. */
export async function fetchCurrentReading(
  meterAssociation: MeterAssociation,
  panel: Panel = { item: {}, view: {} },
): Promise<MeterReading | undefined> {
  const query = currentReadingQuery(panel, meterAssociation)
  return (await ApiService.fetchItemList<MeterReading[]>('assets', 'meterreadings', query)).data[0]
}

/**
 * A meter counts on from device to device: the reading of a device that a colleague has replaced would count twice. Finds
 * the last reading of the meter if that comes from another device than the one that the person goes by.
 */
export function createDeviceCheck(meterAssociation: MeterAssociation) {
  const look = createLastLook()
  return async (seenId?: number) => {
    // Nobody has read the meter yet.
    if (!seenId) return undefined
    const now = await look(() => fetchCurrentReading(meterAssociation))
    return now?.physicalMeterId === seenId ? undefined : now
  }
}

/** The meters of an asset by name, each with its current reading. They are read anew when a meter is fitted or changed. */
export function useCurrentReadings(panel: Panel, { isActiveOnly }: { isActiveOnly: boolean }) {
  async function fetchMeters() {
    const { assetId } = panel.item
    if (!assetId) return []
    const { data } = await ApiService.fetchItemList<MeterAssociation[]>('assets', 'meterassociations', {
      page: 1,
      amount: 100,
      filter: allOf(equals('assetId', assetId), ...(isActiveOnly ? [equals('disposition.status.name', 'Active')] : [])),
      orderBy: [{ field: 'meter.meterName' }],
      expands: [{ name: 'Meter' }],
    })
    const meters: FittedMeter[] = []
    for (const meterAssociation of data) {
      meters.push({ meterAssociation, currentMeterReading: await fetchCurrentReading(meterAssociation, panel) })
    }
    return meters
  }

  const { rows: meters, ...read } = useRecordRows(
    fetchMeters,
    ({ entityName }) => entityName === 'Vantrel.MeterAssociation',
  )
  watch(
    () => panel.item.assetId,
    () => {
      // Nobody must enter a reading for the asset that was there before.
      meters.value = undefined
      void read.load()
    },
  )
  return { meters, ...read }
}
