/*
 * Decides which columns a grid of refused usages and readings shows and which of its cells can be
 * corrected. Both answers come from one table, matched against the `type` that `unpack` in
 * refusedPosts.ts gives each row.
 */
import type { DataRecord } from '../../../core/types'
import { assets, drivers, fuels, metersOfAsset, storerooms } from '../lookUps'
import { choiceColumn, dayColumn, lookUpColumn, numberColumn, type RefusedColumn, timeColumn } from './refusedColumn'

/**
 * Has to match the `type` values of unpacked rows, or their columns disappear and their cells stay
 * locked.
 */
type Kind = 'fluid' | 'meter'

/** What a usage and a reading can be corrected in. Both have a person, and only a usage another asset. */
const columns: { column: RefusedColumn; openIn: Kind[]; shownFor?: Kind }[] = [
  { column: choiceColumn('Yes', 'No')('inHouse', 'In-House', 120), openIn: ['fluid'], shownFor: 'fluid' },
  { column: dayColumn('transactionDate', 'Transaction Date', 190), openIn: ['fluid'], shownFor: 'fluid' },
  { column: lookUpColumn(assets())('assetId', 'Asset', 200), openIn: ['fluid'] },
  { column: lookUpColumn(fuels)('partId', 'Part', 160), openIn: ['fluid'], shownFor: 'fluid' },
  { column: lookUpColumn(storerooms)('partStoreId', 'Part Storeroom', 200), openIn: ['fluid'], shownFor: 'fluid' },
  { column: lookUpColumn(drivers)('personId', 'Person', 160), openIn: ['fluid', 'meter'] },
  { column: numberColumn('quantity', 'Quantity', 100), openIn: ['fluid'], shownFor: 'fluid' },
  { column: lookUpColumn(metersOfAsset)('meterAssociationId', 'Meter', 200), openIn: ['meter'], shownFor: 'meter' },
  { column: timeColumn('readingTime', 'Reading Time', 280), openIn: ['meter'], shownFor: 'meter' },
  { column: numberColumn('reading', 'Reading', 100), openIn: ['meter'], shownFor: 'meter' },
]

/**
 * One row of a kind is enough to show its columns. With readings alone, Asset, Person, Meter,
 * Reading Time and Reading remain, in the order of the table.
 */
export const postColumns = (rows: DataRecord[]) =>
  columns.filter(({ shownFor }) => !shownFor || rows.some(({ type }) => type === shownFor)).map(({ column }) => column)

/**
 * A row whose body can't be read has no type, so all its cells are locked.
 */
export const isPostOpen = ({ type }: DataRecord, field: string) =>
  columns.some(({ column, openIn }) => column.field === field && openIn.includes(type))
