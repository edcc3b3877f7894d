/*
 * Checks the round trip of refused rows: unpack turns what came into a row that can be edited, and
 * pack merges the corrections back into what the service gets. Posted bodies go through
 * refusedPosts, a row of a file goes through refusedStages, and at last both kinds go through
 * takeRows, which has to carry corrections over to the next reading.
 */
import { expect, it, vi } from 'vitest'
import type { DataRecord } from '../../../core/types'
import { refusedPosts } from './refusedPosts'
import { type RowKind, takeRows } from './refusedRows'
import { refusedStages } from './refusedStages'

const usage = {
  assetId: '7',
  personId: 3,
  inHouse: 'False',
  isFueling: 'TRUE',
  transactionDate: '2027-01-04T18:00:00',
  partStoreId: null,
  vendorStoreId: 9,
  invoiceNumber: 'R-1',
  InventoryTransactionDetailModels: [{ partId: 5, quantity: 9000, totalCost: 120, notes: 'Pump 2' }],
}
const reading = { readingTime: '2027-01-04T18:00:00', reading: 12, meterAssociationId: 2, personId: 3, assetId: 7 }
const line = usage.InventoryTransactionDetailModels[0]

/** What the service gets for a body that the person has corrected in these fields. */
function sent(body: unknown, changes: DataRecord) {
  // A string goes in as it is, so that a case can bring a body that is no valid JSON.
  const came = { importId: 1, importMessage: 'No', resultJson: typeof body === 'string' ? body : JSON.stringify(body) }
  const row = { ...refusedPosts.unpack(came), ...changes }
  const { resultJson, ...others } = refusedPosts.pack(came, row)
  expect(others).toEqual({ importId: 1, importMessage: 'No' })
  // The strings are compared before anything is parsed: parsing would hide that an untouched body
  // was written anew, and would throw on '{'.
  return resultJson === came.resultJson ? 'as it came' : JSON.parse(resultJson)
}

/**
 * The usage once anything in it has been corrected: '7' has become 7, 'False' and 'TRUE' are
 * booleans, and the date has milliseconds.
 */
const plain = { ...usage, assetId: 7, inHouse: false, isFueling: true, transactionDate: '2027-01-04T18:00:00.000' }

it.each([
  ['a usage that nobody has touched', usage, {}, 'as it came'],
  [
    'another quantity',
    usage,
    { quantity: 90 },
    { ...plain, InventoryTransactionDetailModels: [{ ...line, quantity: 90 }] },
  ],
  ['no date', usage, { transactionDate: null }, { ...plain, transactionDate: null }],
  [
    'fuel that came out of the own stock',
    usage,
    { inHouse: true, partStoreId: 4 },
    {
      ...plain,
      inHouse: true,
      partStoreId: 4,
      vendorStoreId: null,
      InventoryTransactionDetailModels: [{ ...line, totalCost: null }],
    },
  ],
  ['another reading', reading, { reading: 13 }, { ...reading, readingTime: '2027-01-04T18:00:00.000', reading: 13 }],
  ['a body that can not be read', '{', { personId: 4 }, 'as it came'],
])('sends %s with all that the service needs', (_, body, changes, expected) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(sent(body, changes)).toEqual(expected)
})

const staged = {
  primaryAssetIdentifier: '9999',
  vehicleIdentificationNumber: 'X1',
  fuelQuantity: '12',
  importErrorField: 'PrimaryAssetIdentifier;VehicleIdentificationNumber',
}

it('offers a choice in place of a name that leads to nothing, and sends that name unless something is chosen', () => {
  const row = refusedStages.unpack(staged)
  expect(row).toMatchObject({ primaryAssetIdentifier: null, vehicleIdentificationNumber: 'X1', fuelQuantity: '12' })
  // The asset is null in the row, but also in the freshly unpacked row that it is compared with.
  // No change is found, so '9999' goes back.
  expect(refusedStages.pack(staged, row)).toEqual(staged)
  const corrected = { ...row, primaryAssetIdentifier: '2203', vehicleIdentificationNumber: '' }
  const changes = { primaryAssetIdentifier: '2203', vehicleIdentificationNumber: '' }
  // An emptied text counts as a correction and is sent as ''. `refused` must not go along.
  expect(refusedStages.pack(staged, corrected)).toEqual({ ...staged, ...changes })
})

it.each<[string, RowKind, DataRecord, DataRecord]>([
  ['rows of a file', refusedStages, staged, { primaryAssetIdentifier: '2203' }],
  ['usages', refusedPosts, { resultJson: JSON.stringify(usage) }, { quantity: 90 }],
])('keeps what is corrected in %s when they are read anew, and what was wrong with them', (_, kind, row, changes) => {
  // Another importId makes another identity, so this row must leave nothing behind when it is
  // missing from the second reading.
  const other = { ...row, importId: 2 }
  const first = takeRows([{ ...row, importMessage: 'No' }, other], kind)
  Object.assign(first.rows[0], changes)
  // The first row has lost its message on the way to another try, and one has been booked.
  const { rows } = takeRows([{ ...row, importMessage: null }], kind, first)
  // The identity leaves the message out, so the row is recognised although its message is now
  // null, and 'No' comes from the row before.
  expect(rows).toEqual([{ ...kind.unpack(row), ...changes, importMessage: 'No' }])
})
