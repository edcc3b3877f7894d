/*
 * Checks how each combination of choices narrows the lists that are still open, by comparing the
 * filters that `narrowedLists` returns.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { narrowedLists } from './postingForm'

// The label of a recurring cost reads the currency store, which needs an active Pinia.
beforeEach(() => setActivePinia(createPinia()))

const asset = { assetId: 4, site: { organizationalUnitId: 2 } }
const cost = { recurringCostId: 8, recurringCost: { assetId: 4, asset } }

it.each([
  [
    'an asset',
    { assetId: 4, asset },
    { recurringCostId: ['assetId', 4], organizationalUnitId: ['organizationalUnitId', 2] },
  ],
  // The asset of a recurring cost shows also when it is no longer active.
  ['a recurring cost', cost, { assetId: ['assetId', 4], organizationalUnitId: ['organizationalUnitId', 2] }],
  ['both', { ...cost, assetId: 4, asset }, { organizationalUnitId: ['organizationalUnitId', 2] }],
  ['a unit', { organizationalUnitId: 2 }, {}],
])('leaves only what goes with %s in the open lists', (_, chosen, wanted) => {
  // Flattens each filter to its fields and values, so a second condition left in it would make the
  // array longer and fail the test.
  const rules = Object.entries(narrowedLists(chosen)).map(([field, { resource }]) => [
    field,
    resource?.operation?.filter?.filters.map((entry) => Object(entry)).flatMap(({ field, value }) => [field, value]),
  ])
  expect(Object.fromEntries(rules)).toEqual(wanted)
})
