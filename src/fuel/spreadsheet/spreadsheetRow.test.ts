/*
 * Checks which fields missingIn asks for, depending on whether a row holds fuel, a reading or
 * both. The expected names stand in the order in which missingIn lists them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { missingIn, type SpreadsheetRow, startRow } from './spreadsheetRow'

beforeEach(() => setActivePinia(createPinia()))

/**
 * Complete without a site, since only fuel from the own stock needs one.
 */
const vendor = { inHouse: false, vendorStoreId: 6, partId: 3, quantity: 40, totalCost: 150 }
// A reading of 0 counts as none. Fuel taken over from the row before asks for no quantity until
// isFuelChosen is set, while a vendor store alone already makes the row one about fuel.
it.each<[string, Partial<SpreadsheetRow>, string[]]>([
  ['nothing but its asset', {}, ['reading', 'quantity']],
  ['a reading alone', { meterAssociationId: 2, reading: 500 }, []],
  ['a reading of no meter', { reading: 500 }, ['meterAssociationId']],
  ['a reading of 0', { meterAssociationId: 2, reading: 0 }, ['reading', 'quantity']],
  ['fuel of its own', { siteId: 1, partStoreId: 4, partId: 3, quantity: 40 }, []],
  [
    'a quantity beside a reading',
    { meterAssociationId: 2, reading: 500, quantity: 40 },
    ['siteId', 'partStoreId', 'partId'],
  ],
  ['fuel that was only taken over', { siteId: 1, partStoreId: 4, partId: 3, meterAssociationId: 2, reading: 500 }, []],
  ['a fuel without a quantity', { siteId: 1, partStoreId: 4, partId: 3, isFuelChosen: true }, ['quantity']],
  ['fuel from a vendor', vendor, []],
  ['fuel that has cost nothing', { ...vendor, totalCost: 0 }, ['totalCost']],
  [
    'a vendor beside a reading',
    { ...vendor, partId: null, quantity: null, meterAssociationId: 2, reading: 5 },
    ['partId', 'quantity'],
  ],
  ['no date', { ...vendor, transactionDate: null }, ['transactionDate']],
])('tells what is missing in a row with %s', (_, more, expected) => {
  expect(missingIn({ ...startRow(), assetId: 1, ...more })).toEqual(expected)
})
