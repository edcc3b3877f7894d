/*
 * Sets the levels between which a storeroom restocks a part, and gives storerooms their shelves
 * and bins. Both ways of sending levels end in `setLevels`: the monthly one passes on what was
 * sent, and the single one first repeats its one level for twelve months. So there is one place
 * that decides between changing a stored level and adding a new one.
 */
import { asRecord, asRecords, type Call } from '../../call.ts'
import { schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, referTo } from '../../definitions/kind.ts'
import { create, existing, update } from '../../editing.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { stockKeepers } from './storerooms.ts'

/** A part has one level for each month: the sent ones take the place of those before. */
const setLevels = (levels: Row[], call: Call) => {
  const { partInventoryId } = existing('PartInventory', asRecord(call.body).partInventoryId, call)
  // Only levels of this one stock count as former ones, since the same month of another part must
  // stay as it is.
  const stored = call.fleet.records.all('PartRestockLevel').filter((level) => level.partInventoryId === partInventoryId)
  for (const { month, minimumQuantity, maximumQuantity } of levels) {
    const level = { partInventoryId, month, minimumQuantity, maximumQuantity }
    const former = stored.find((one) => one.month === month)
    // A March that is sent again changes the stored row instead of adding a second one. Months
    // that were not sent keep theirs.
    if (former) update('PartRestockLevel', former.partRestockLevelId, level, call)
    else create('PartRestockLevel', level, call)
  }
  return {}
}

const setMonthly = (call: Call) => setLevels(asRecords(asRecord(call.body).restockLevels), call)

/** A level for the whole year is kept for each month, so that whoever looks up a month finds it. */
const setSingle = (call: Call) => {
  const { minimumQuantity, maximumQuantity } = asRecord(call.body)
  // Index 0 to 11 becomes month 1 to 12. A minimum of 5 and a maximum of 10 thus end up in twelve
  // equal levels.
  const months = Array.from({ length: 12 }, (_, index) => index + 1)
  return setLevels(
    months.map((month) => ({ month, minimumQuantity, maximumQuantity })),
    call,
  )
}

/** The parts of one storeroom, so without its name. */
const describeList = ({ fleet: { records } }: Call) => {
  // `properties` is taken out of the schema, so that only the four columns go back in, in the
  // order given here. The rest is passed on.
  const { properties, ...schema } = schemaOf(records.kindNamed('PartInventory'), records.kinds)
  const columns = ['part.manufacturerIdentifier', 'part.description', 'quantity', 'hasMonthlyRestockLimits']
  return {
    ...schema,
    name: 'part-storeroom-stocking-levels',
    title: 'Stocking Levels',
    properties: Object.fromEntries(columns.map((name) => [name, { ...properties[name], listVisible: true }])),
  }
}

const places = { Shelf: ['Shelf A', 'Shelf B', 'Shelf C'], Bin: ['Bin 1', 'Bin 2'] }

const fill = ({ all, add }: Records) => {
  for (const [name, locations] of Object.entries(places)) {
    const { partStoreLocationTypeId } = add('PartStoreLocationType', { name })
    // Storerooms must be there before this runs, as one added later gets no locations from it.
    // Each gets three shelves and two bins.
    for (const { partStoreId } of all('PartStore')) {
      for (const name of locations) add('PartStoreLocation', { name, partStoreId, partStoreLocationTypeId })
    }
  }
}

/** When a storeroom reorders its parts, and where it keeps them. */
export const stocking: Feature = {
  kinds: [
    kind('PartStoreLocationType', 'inventory', 'partStoreLocationTypes', { shownBy: ['name'] }),
    kind('PartStoreLocation', 'inventory', 'partStoreLocations', {
      shownBy: ['name'],
      references: referTo('PartStore', 'PartStoreLocationType'),
    }),
    kind('PartInventoryLocation', 'inventory', 'partInventoryLocations', {
      title: 'Location',
      references: referTo('PartInventory'),
      may: { create: stockKeepers, update: stockKeepers },
      fields: {
        partStoreLocationId: lookUp('Location', 'PartStoreLocation', {
          required: true,
          within: 'partInventory.partStoreId',
        }),
      },
    }),
  ],
  actions: {
    'POST inventory/partrestocklevels/setmonthly': setMonthly,
    'POST inventory/partrestocklevels/setsingle': setSingle,
    'GET uimanagement/schema/part-storeroom-stocking-levels': describeList,
  },
  fill,
}
