/*
 * Checks the spreading of a cost over assets and the rules between its fields, each against a
 * table of cases. The expected numbers show the order of rounding, and the expected field lists
 * show which entries demand or lock others.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { costRules, sharesOf } from './allocatedCost'

// A fresh store for each test keeps settings of one from reaching the next.
beforeEach(() => setActivePinia(createPinia()))

it.each([
  ['Incremental', 4, { partsCost: 100, laborCost: 50 }, { parts: 25, labor: 12.5, each: 37.5, total: 150, fuel: 0 }],
  ['Total', 4, { partsCost: 100, laborCost: 50 }, { parts: 100, labor: 50, each: 150, total: 600, fuel: 0 }],
  ['Incremental', 3, { partsCost: 100 }, { parts: 33.33, labor: 0, each: 33.33, total: 99.99, fuel: 0 }],
  [
    'Incremental',
    4,
    { partsCost: -100, fuelQuantity: 10 },
    { parts: -25, labor: 0, each: -25, total: -100, fuel: 2.5 },
  ],
  ['Incremental', 0, { partsCost: 100, laborCost: 50 }, { parts: 0, labor: 0, each: 0, total: 0, fuel: 0 }],
])('spreads a cost by the method %s over %i assets', (costAllocationMethodName, assets, cost, shares) => {
  expect(sharesOf({ ...cost, costAllocationMethod: { costAllocationMethodName } }, assets)).toEqual(shares)
})

it.each([
  [{}, 'partsCost laborCost', ''],
  [{ partsCost: 9 }, '', ''],
  [{ laborCost: 9 }, '', 'fuelQuantity fuelMeasureId'],
  [{ fuelQuantity: 9 }, 'partsCost fuelMeasureId', 'laborCost'],
  // A record that came with both: either can be cleared.
  [{ laborCost: 9, fuelQuantity: 9 }, 'partsCost fuelMeasureId', ''],
])('with %o requires "%s" and locks "%s"', (cost, required, locked) => {
  const rules = Object.entries(costRules(cost))
  // Fields keep the order in which costRules returns them, so the expected strings must follow it.
  const fieldsWith = (rule: string) => rules.filter(([, one]) => Object(one)[rule]).map(([field]) => field)
  expect([fieldsWith('required').join(' '), fieldsWith('readonly').join(' ')]).toEqual([required, locked])
})
