/*
 * Mounts the warranty form on a reactive record and checks when it fills in, empties or keeps the
 * expiration date. `open` supplies a screen and a form host in place of the real ones, and returns
 * the means to edit the record, to lay a newer one under the edits and to run the steps before a
 * save. The terms come from a mocked `fetchItem`, so the tests flush pending promises after a
 * change before they look at the date.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey, formHostKey } from '../../core/contexts'
import { toasts } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import { createUnfinishedWork } from '../../screens/saving/unfinishedWork'
import AssetWarrantyDetails from './AssetWarrantyDetails.vue'

const lasts = (metric: number, measureName: string, measureTypeName: string) => ({
  metric,
  measure: { measureName, measureType: { measureTypeName } },
})
/**
 * Keyed by `warrantyId`. Number 2 counts both miles and time, which is the case where the form is
 * expected to offer no end date.
 */
const warranties: Record<number, unknown[]> = {
  1: [lasts(2, 'Years', 'Time')],
  2: [lasts(100_000, 'Miles', 'Distance'), lasts(1, 'Years', 'Time')],
  4: [lasts(5, 'Years', 'Time')],
}
const fetchWarranty = async (_area: string, _resource: string, id: unknown) =>
  answer({ warrantyMetrics: warranties[Number(id)] })
/**
 * The end is deliberately not what warranty 1 would give: two years from 5 March 2024 is 5 March
 * 2026. So a date that was left alone can be told from one that was worked out anew.
 */
const stored = {
  assetWarrantyId: 5,
  warrantyId: 1,
  activationDate: new Date('2024-03-05T10:00'),
  expirationDate: new Date('2030-01-01T10:00'),
}

beforeEach(() => {
  setActivePinia(createPinia())
  // The list is shared by whoever imports it, so it is emptied in place and not replaced.
  toasts.length = 0
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(fetchWarranty)
})

async function open(record: DataRecord = stored) {
  // `update` puts another object here. `fillIn` and `change` read the variable when they are
  // called, so they write to the newest record, while the `item` that `open` has returned remains
  // the first one.
  let item = reactive({ ...record })
  const screen = reactive({
    original: { ...record },
    fillIn: (values: DataRecord) => void Object.assign(item, values),
  })
  // What the component registers through `beforeSending` runs when a test calls `save`, and a step
  // that fails makes `save` reject.
  const { beforeSending, takeLastSteps: save } = createUnfinishedWork()
  const view = mount(AssetWarrantyDetails, {
    props: { schema: { name: 'asset-warranty', properties: {} }, item },
    global: { provide: { [formHostKey]: { refusedSaves: 0, beforeSending }, [detailsScreenKey]: screen } },
  })
  await flushPromises()
  const change = async (values: DataRecord) => {
    Object.assign(item, values)
    await flushPromises()
  }
  /** Shows a newer reading of the record, with what the person has changed laid over it. */
  const update = async (original: DataRecord, changes: DataRecord = {}) => {
    // The original is replaced first, so that the component does not get the new item beside the
    // old original.
    screen.original = original
    item = reactive({ ...original, ...changes })
    await view.setProps({ item })
    await flushPromises()
    return item
  }
  return { item, change, update, save }
}

it('begins a new warranty now, and ends it as long after that as the chosen one holds', async () => {
  const { item, change } = await open({ assetWarrantyId: 0, warrantyId: 0, activationDate: null, expirationDate: null })
  expect(item.activationDate).toBeInstanceOf(Date)
  await change({ activationDate: new Date('2026-03-05T10:00') })
  await change({ warrantyId: 1 })
  // Warranty 1 holds for 2 years, counted from the date entered above and not from the moment at
  // which the form opened.
  expect(item.expirationDate).toEqual(new Date('2028-03-05T10:00'))
})

it('leaves a stored date alone until the person changes what it follows from', async () => {
  const { item, change, update } = await open()
  await change({ activationDate: null })
  expect(item.expirationDate).toEqual(stored.expirationDate)
  // The newer record first comes without edits, and its stored end stands although the beginning
  // has moved. Then warranty 4 is laid over it: five years from 5 April 2024 end on 5 April 2029.
  const activationDate = new Date('2024-04-05T10:00')
  expect(await update({ ...stored, activationDate })).toMatchObject({ expirationDate: stored.expirationDate })
  // Somebody else has moved its beginning, and this person has chosen other terms.
  expect(await update({ ...stored, activationDate }, { warrantyId: 4 })).toMatchObject({
    expirationDate: new Date('2029-04-05T10:00'),
  })
})

it('has no end date of its own while it counts miles', async () => {
  const { item, change, save } = await open()
  await change({ warrantyId: 2 })
  expect(item.expirationDate).toBeNull()
  // From here on the date is one that the person has entered. Neither a new beginning nor the save
  // may overwrite it.
  await change({ expirationDate: stored.expirationDate })
  await change({ activationDate: new Date('2025-03-05T10:00') })
  await save()
  expect(item.expirationDate).toEqual(stored.expirationDate)
})

it('reads terms that could not be read again when it is saved, and holds up one save without them', async () => {
  const { item, change, save } = await open()
  // Each reading fails from here until the mock is set back below, so the terms of warranty 4 stay
  // unknown during the first two saves.
  vi.mocked(ApiService.fetchItem).mockRejectedValue(new Error('Offline'))
  await change({ warrantyId: 4 })
  expect(item.expirationDate).toBeNull()
  await expect(save()).rejects.toThrow('could not be worked out')
  // Only the first save is held up. The second goes through with the end still empty, so that a
  // person without the terms is not stuck.
  await save()
  expect(item.expirationDate).toBeNull()

  vi.mocked(ApiService.fetchItem).mockImplementation(fetchWarranty)
  await save()
  expect(item.expirationDate).toEqual(new Date('2029-03-05T10:00'))
})
