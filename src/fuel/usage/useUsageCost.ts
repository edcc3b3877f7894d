/*
 * Watches the usage that the getter returns and keeps its in-house cost in step with storeroom,
 * part and quantity. A change of store or part reads the stock again before estimating, while a
 * new quantity uses the stock already read.
 */
import { shallowRef, watch } from 'vue'
import { useNewestRequest } from '../../core/useNewestRequest'
import { exact } from '../../core/values'
import { fetchStocks, type PartStock, unitCost } from '../../inventory/partStock'
import type { FluidUsage } from './fluidUsage'

/** Estimates what a usage costs in house, and empties what can't stay when its source changes. */
export function useUsageCost(usage: () => FluidUsage) {
  const stock = shallowRef<PartStock>()
  const beginRead = useNewestRequest()

  async function readStock() {
    // Comes before the early return, so that emptying the part also outdates a read still under
    // way.
    const isCurrent = beginRead()
    stock.value = undefined
    const { inHouse, partStoreId, partId } = usage()
    if (!inHouse || !partStoreId || !partId) return
    try {
      const [found] = await fetchStocks(partStoreId, [partId])
      if (isCurrent()) stock.value = found
    } catch (failure) {
      console.error('The cost of the usage can’t be estimated', failure)
    }
  }

  function estimate() {
    // A unit cost of 2.5 and a quantity of 40 give 100. Without stock the cost stays as it is.
    if (stock.value) usage().totalCost = exact(unitCost(stock.value) * (usage().quantity ?? 0))
  }

  /** Acts on what the person changes: another record brings its own values along. */
  const whenChanged = (value: () => unknown, act: () => unknown) =>
    watch([usage, value], ([now], [before]) => now === before && act())

  whenChanged(
    () => usage().inHouse,
    () => Object.assign(usage(), { partStoreId: null, vendorStoreId: null, partId: null, totalCost: null }),
  )
  whenChanged(
    () => `${usage().partStoreId} ${usage().partId}`,
    () => readStock().then(estimate),
  )
  whenChanged(() => usage().quantity, estimate)
  // Only reads: a cost that came with the record stays until something is changed.
  void readStock()
}
