/*
 * Checks how a usage is turned into what the service gets, when it is created or changed, and how
 * meter readings are tied to it afterwards. The cases start from a usage that has both a storeroom
 * and a vendor store, so that it shows which of the two is left out. The service is replaced by
 * spies, whose calls and answers are compared.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useWorkflows } from '../../core/stores/workflows'
import type { DataRecord } from '../../core/types'
import { type FluidUsage, newUsage, storeUsage, tieReadings, usageBody } from './fluidUsage'

// newUsage asks the user store for the person, so a Pinia has to be active before a usage is made.
beforeEach(() => {
  setActivePinia(createPinia())
  const status = { statusId: 1, name: 'Open' }
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([
    { dispositionId: 2, dispositionName: 'Pending', statusId: 1, status },
  ])
})

/** Both sources filled in, as after a change of mind. */
const usageOf = (more: Partial<FluidUsage> = {}): FluidUsage => ({
  ...newUsage(5, true),
  partStoreId: 3,
  vendorStoreId: 4,
  partId: 7,
  quantity: 40,
  totalCost: 150,
  ...more,
})
/**
 * Disposition 1 differs on purpose from the pending one, 2, which a usage without a disposition
 * gets: so it shows that a stored one is kept.
 */
const stored = {
  fluidUsageId: 9,
  inventoryTransactionHeaderId: 8,
  inventoryTransactionDetailId: 6,
  dispositionId: 1,
  inventoryTransactionReasonId: 14,
}

// Each case gives its name, what differs from the usual usage, the expected header and its
// expected line. In house the cost of 150 and vendor store 4 are sent as null; from a vendor it is
// storeroom 3 that becomes null.
it.each<[string, Partial<FluidUsage>, DataRecord, DataRecord]>([
  [
    'of the own stock, which the service prices',
    {},
    { isFueling: true, partStoreId: 3, vendorStoreId: null, dispositionId: 2, inventoryTransactionHeaderId: 0 },
    { partId: 7, quantity: 40, totalCost: null, inventoryTransactionDetailId: 0 },
  ],
  [
    'from a vendor',
    { inHouse: false, isFueling: false, invoiceNumber: 'T-1' },
    { isFueling: false, partStoreId: null, vendorStoreId: 4, invoiceNumber: 'T-1' },
    { totalCost: 150 },
  ],
  [
    'that is stored, with what its movement has had',
    { ...stored, notes: 'At night' },
    { fluidUsageId: 9, inventoryTransactionHeaderId: 8, dispositionId: 1, inventoryTransactionReasonId: 14 },
    { inventoryTransactionDetailId: 6, inventoryTransactionHeaderId: 8, notes: 'At night' },
  ],
])('sends a usage %s', (_, more, expected, line) => {
  // An array has to match in length too, so this also proves that exactly one line is sent.
  expect(usageBody(usageOf(more))).toMatchObject({ ...expected, inventoryTransactionDetailModels: [line] })
})

it('creates a usage once, changes it from then on, and sells nothing of the own stock', async () => {
  const ids = { fluidUsageId: 9, inventoryTransactionHeaderId: 8, personId: 1 }
  const post = vi.spyOn(ApiService, 'post').mockResolvedValue(answer(ids))
  // The change is answered with null, and the ids are expected all the same: they then come from
  // the body that was sent.
  const put = vi.spyOn(ApiService, 'put').mockResolvedValue(answer(null))
  expect(await storeUsage(usageOf())).toEqual(ids)
  expect(await storeUsage(usageOf(ids))).toEqual(ids)
  expect([post.mock.calls.length, put.mock.calls[0][0]]).toEqual([
    1,
    '/fluidusages/fluidusages/9/updateWithInventoryTransaction',
  ])

  const part = { description: 'Diesel, In House' }
  await expect(storeUsage(usageOf({ inHouse: false, part }))).rejects.toThrow(
    'Stocked part Diesel, In House may not be used on an On-Road Fuel Usage.',
  )
  await storeUsage(usageOf({ part }))
  // One post is from the first usage and one from the last. The refused usage has sent nothing, as
  // the part is checked before the service is called.
  expect(post).toHaveBeenCalledTimes(2)
})

it('ties readings to their usage, and says so when one can’t be', async () => {
  // Reading 1 has no usage yet. Reading 2 already has usage 9 and person 1, so it is passed over
  // and only one update is made.
  const readings: Record<number, DataRecord> = { 1: { reading: 50 }, 2: { fluidUsageId: 9, personId: 1 } }
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_, __, id) => answer<DataRecord>(readings[Number(id)]))
  const update = vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer({}))
  const usage = { fluidUsageId: 9, inventoryTransactionHeaderId: 8, personId: 1 }
  await tieReadings([1, 2], usage)
  expect(update.mock.calls).toEqual([['assets', 'meterreadings', 1, { reading: 50, fluidUsageId: 9, personId: 1 }]])
  // The update has not changed `readings`, so reading 1 still counts as untied and is sent again,
  // this time in vain.
  update.mockRejectedValue({ status: 500 })
  await expect(tieReadings([1], usage)).rejects.toThrow('not its meter reading')
})
