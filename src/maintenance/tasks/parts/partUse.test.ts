/*
 * Tests how a part used by a task is sent to the service and how much of it the task may use. The
 * first test stores a new and a known use and compares the complete requests. The others run
 * usePartStock on a reactive use and hand it rows of stock, then read the maximum or the toasts.
 * All uses are built by useOf on top of newUse, so they share the same task, part and storeroom
 * unless a case says otherwise.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, reactive } from 'vue'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import { toasts } from '../../../core/messages'
import { newUse, type PartUse, storeUse } from './partUse'
import { type PartInventory, usePartStock } from './usePartStock'

const task = { taskId: 4, workRequest: { workOrderId: 7, workOrder: { siteId: 2 } } }
/**
 * A use that is stored already. The quantity it took is no longer in the rows of stock, which is
 * why storedQuantity has to be added back for the maximum.
 */
const stored = {
  taskPartUsageId: 9,
  inventoryTransactionHeaderId: 8,
  inventoryTransactionDetailId: 6,
  quantity: 3,
  storedQuantity: 3,
}

/**
 * Reactive, so that values assigned later are noticed by what watches the use.
 */
const useOf = (more: Partial<PartUse> = {}): PartUse =>
  reactive({ ...newUse(task), partId: 5, partStoreId: 1, part: { partId: 5, description: 'Tire' }, ...more })

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
})

it('sends a use as one movement of stock with a single line, and a stored one under its key', async () => {
  const post = vi.spyOn(ApiService, 'post').mockResolvedValue(answer({ taskPartUsageId: 9 }))
  const put = vi.spyOn(ApiService, 'put').mockResolvedValue(answer({ taskPartUsageId: 9 }))
  await storeUse(useOf({ quantity: 2, measureId: 1 }))
  // Its taskPartUsageId of 9 makes this an update under that key; the new use has none and is
  // posted.
  await storeUse(useOf({ ...stored, measureId: 1, dispositionId: 3 }))

  const header = { taskId: 4, partStoreId: 1, assetPositionCodeId: null, notes: null }
  const dates = { transactionDate: expect.any(Date), detailDate: expect.any(Date) }
  const line = { partId: 5, measureId: 1 }
  // Strict, so the request may not carry more than this: the part, its storedQuantity and an empty
  // key of the use would all fail here.
  expect(post.mock.calls).toStrictEqual([
    [
      '/maintenance/taskpartusages/createwithinventorytransaction',
      {
        ...header,
        ...dates,
        inventoryTransactionHeaderId: 0,
        inventoryTransactionDetailModels: [{ ...line, inventoryTransactionDetailId: 0, quantity: 2 }],
      },
    ],
  ])
  // The header 8 and the detail 6 go back with the update, so the same movement is changed and no
  // second one is made.
  expect(put.mock.calls).toStrictEqual([
    [
      '/maintenance/taskpartusages/9/updatewithinventorytransaction',
      {
        ...header,
        ...dates,
        taskPartUsageId: 9,
        dispositionId: 3,
        inventoryTransactionHeaderId: 8,
        inventoryTransactionDetailModels: [{ ...line, inventoryTransactionDetailId: 6, quantity: 3 }],
      },
    ],
  ])
})

const row = (quantity: number | null, partId = 5, partStoreId = 1): PartInventory => ({
  partStoreId,
  partId,
  quantity,
  partStore: { name: 'Shed' },
})

// The maximum is what the chosen storeroom has plus what this use took before: 2 in stock and 3
// stored make 5, and without a matching row the 3 remain. It is undefined, meaning no limit, where
// the quantity is null, no storeroom is chosen or the measures differ. Plain addition of 0.1 and
// 0.7 gives 0.7999999999999999, so the exact 0.8 needs rounding.
it.each<[string, Partial<PartUse>, PartInventory[], number | undefined]>([
  ['what the chosen storeroom has', {}, [row(9, 5, 2), row(4)], 4],
  ['none', {}, [row(0), row(9, 5, 2)], 0],
  ['any number, before a storeroom is chosen', { partStoreId: null }, [row(4)], undefined],
  ['any number, where nobody counts', {}, [row(null), row(9, 5, 2)], undefined],
  ['what it has used, and what is left', stored, [row(2)], 5],
  ['exactly what is left', { ...stored, storedQuantity: 0.1 }, [row(0.7)], 0.8],
  ['any number, counted in another measure', { measureId: 2, part: { partId: 5, measureId: 1 } }, [row(4)], undefined],
  ['what there is, counted in the same', { measureId: 1, part: { partId: 5, measureId: 1 } }, [row(4)], 4],
  ['what it has used, when nothing is left', stored, [], 3],
  ['what it has used, when only other parts are left', stored, [row(2, 6)], 3],
])('lets a task use %s', async (_, more, rows, most) => {
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(rows))
  const use = useOf(more)
  // The scope stands in for a component, to which the composable's effects would otherwise belong.
  const { maximum, takeRows } = effectScope().run(() => usePartStock(() => use))!
  await takeRows(rows)
  expect(maximum.value).toBe(most)
})

it('warns of a part that no storeroom has, and of more than there is', async () => {
  const use = useOf({ partStoreId: null, part: { partId: 5, manufacturerIdentifier: 'T-1', description: 'Tire' } })
  const { takeRows } = effectScope().run(() => usePartStock(() => use))!
  await takeRows([])
  // Vue gathers changes until the next tick. Without this wait the new rows could replace the
  // empty ones before anything had reacted to them.
  await nextTick()
  await takeRows([row(4), row(9, 5, 2)])
  // Asks for 5 where storeroom 1 has 4. The 9 in storeroom 2 do not help, since only the chosen
  // one counts.
  Object.assign(use, { partStoreId: 1, quantity: 5 })
  await nextTick()
  expect(toasts.map(({ text }) => text)).toEqual([
    'T-1, Tire is not in stock at this site.',
    'Shed only has 4 in stock.',
  ])
})
