/*
 * Posts the restock levels of one stocked part, either month by month or as one pair of
 * quantities; quantitiesOf picks the two quantities, so a level's error text is not sent.
 */
import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import { quantitiesOf, type RestockLevel } from './restockLevel'

const path = '/inventory/partrestocklevels'

export const partRestockLevelService = {
  saveMonthlyPartRestockLevels: (partInventoryId: number, levels: RestockLevel[]) =>
    ApiHttpClient.post(`${path}/setmonthly`, {
      partInventoryId,
      restockLevels: levels.map((level) => ({
        partRestockLevelId: level.partRestockLevelId,
        month: level.month,
        ...quantitiesOf(level),
      })),
    }),

  /** Stores one level for every month. */
  saveSinglePartRestockLevel: (partInventoryId: number, level: RestockLevel) =>
    ApiHttpClient.post(`${path}/setsingle`, { partInventoryId, ...quantitiesOf(level) }),
}
