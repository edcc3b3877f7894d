/*
 * Loads, prepares and stores a meter of an asset together with its first reading. A fitting comes
 * from fetchFitting for a meter that exists or from newFitting for one to be added, and goes back
 * through updateFitting or addMeterToAsset respectively. Wherever a reading is loaded, completed
 * puts the current user and the offset of the device into it.
 */
import { ApiService } from '../../core/api/ApiService'
import { withAdvice } from '../../core/api/LostAnswer'
import { allOf, equals } from '../../core/api/query'
import type { Schema } from '../../core/schema'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import { firstReadingSchema } from './firstReadingSchema'

/** A meter of an asset, with what it showed first. */
export interface MeterFitting {
  association: DataRecord
  /** Missing where a meter was fitted without a reading. */
  reading?: DataRecord
}

/** Names the fields of both records, as they stand in a fitting. */
export function fittingSchema(association: Schema): Schema {
  // The prefix keeps fields of the two records apart when they are merged: the property 'reading'
  // of the first reading becomes 'reading.reading'.
  const within = (place: keyof MeterFitting, { properties }: Schema) =>
    Object.entries(properties).map(([name, property]) => [`${place}.${name}`, property])
  const fields = [...within('association', association), ...within('reading', firstReadingSchema)]
  return { name: 'meter-fitting', properties: Object.fromEntries(fields) }
}

/** The person on screen answers for the reading. */
const completed = (reading: DataRecord) => ({
  ...reading,
  personId: useUser().data?.personId,
  offset: reading.physicalMeter?.offset ?? 0,
})

/**
 * Works in two steps: the list, sorted by time and cut to one entry, gives the key of the oldest
 * reading, and fetchEditItem then loads that record. Both expand PhysicalMeter; completed needs it
 * from the second answer, or the offset would fall back to 0. Without any reading the result is
 * undefined, and updateFitting then skips the reading.
 */
async function fetchFirstReading(meterAssociationId: number) {
  const query = {
    amount: 1,
    orderBy: [{ field: 'readingTime', dir: 'asc' }],
    expands: [{ name: 'PhysicalMeter' }],
    filter: allOf(equals('physicalMeter.meterAssociationId', meterAssociationId)),
  }
  const { data: first } = await ApiService.fetchItemList<DataRecord[]>('assets', 'meterreadings', query)
  if (!first[0]) return undefined
  const { expands } = query
  const { meterReadingId } = first[0]
  return completed(
    (await ApiService.fetchEditItem<DataRecord>('assets', 'meterreadings', meterReadingId, { expands })).data,
  )
}

export async function fetchFitting(meterAssociationId: number): Promise<MeterFitting> {
  const [{ data: association }, reading] = await Promise.all([
    ApiService.fetchEditItem<DataRecord>('assets', 'meterassociations', meterAssociationId),
    fetchFirstReading(meterAssociationId),
  ])
  return { association, reading }
}

export async function newFitting(assetId: number): Promise<MeterFitting> {
  const [{ data: association }, { data: reading }] = await Promise.all([
    ApiService.fetchNewItem<DataRecord>('assets', 'meterassociations'),
    ApiService.fetchNewItem<DataRecord>('assets', 'meterreadings'),
  ])
  // assetId comes after the spread so that it wins over whatever the new record holds.
  return { association: { ...association, assetId }, reading: completed(reading) }
}

/** Dates become text here, as the service wants them with their zone. */
function without(record: DataRecord, ...names: string[]): DataRecord {
  // The round trip through JSON makes a deep copy, so the deletions below leave the record in the
  // form untouched. Fields that are undefined drop out.
  const copy: DataRecord = JSON.parse(JSON.stringify(record))
  for (const name of names) delete copy[name]
  return copy
}

/** Resolves with the key of the fitted meter, where the service tells it. */
export async function addMeterToAsset({ association, reading = {} }: MeterFitting): Promise<number> {
  const meterReading = without(reading, 'editMetadata', 'person')
  const request = {
    meterAssociation: without(association, 'editMetadata', 'disposition', 'meter'),
    dateOn: meterReading.readingTime,
    offset: meterReading.offset,
    meterReading,
  }
  try {
    // An answer without a record or key gives 0, so a caller must not take 0 for a key.
    const { data } = await ApiService.post<DataRecord | null>('/assets/meterassociations/addmetertoasset', request)
    return data?.meterAssociationId ?? 0
  } catch (failure) {
    throw withAdvice(failure, 'Please look at the meters of the asset before you try again.')
  }
}

export async function updateFitting({ association, reading }: MeterFitting) {
  // The association goes first; if the service refuses it, the reading is not sent.
  await ApiService.updateItem('assets', 'meterassociations', association.meterAssociationId, association)
  if (reading) await ApiService.updateItem('assets', 'meterreadings', reading.meterReadingId, reading)
}
