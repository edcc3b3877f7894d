/*
 * Checks the spreadsheet of fuel and meter readings from the first entry to the saved row, with
 * spies in place of the service. Before each test the toasts are emptied, and post, put and delete
 * note the calls they take in `sent`, in order. A test opens a sheet, types through `enter`, and
 * compares `sent`, the saved rows and the row in progress. A reading is answered with `stored`,
 * and whatever else is sent with the ids of usage 9.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import { useWorkflows } from '../../core/stores/workflows'
import type { DataRecord } from '../../core/types'
import { isRecord } from '../../core/values'
import { useSpreadsheet } from './useSpreadsheet'

/** What has reached the service, in short. */
let sent: string[]
let stored: DataRecord

// The Pinia has to be active before useWorkflows() is called, since the spy sits on the store of
// that very Pinia.
beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  sent = []
  stored = { meterReadingId: 3, reading: 500, suspect: false }
  const status = { statusId: 1, name: 'Open' }
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([
    { dispositionId: 2, dispositionName: 'Pending', statusId: 1, status },
  ])
  const take = (method: string) => async (path: string, body?: unknown) => {
    const isReading = path.includes('meterreadings')
    const fluidUsageId = isRecord(body) ? body.fluidUsageId : undefined
    // Cuts the empty piece before the first slash, the area and the resource:
    // /fluidusages/fluidusages/9/updateWithInventoryTransaction becomes "put 9
    // updateWithInventoryTransaction".
    sent.push(isReading ? `reading of ${fluidUsageId}` : `${method} ${path.split('/').slice(3).join(' ')}`)
    return answer(isReading ? stored : { fluidUsageId: 9, inventoryTransactionHeaderId: 8, personId: 1 })
  }
  vi.spyOn(ApiService, 'post').mockImplementation(take('post'))
  vi.spyOn(ApiService, 'put').mockImplementation(take('put'))
  vi.spyOn(ApiService, 'delete').mockImplementation(take('delete'))
})

/**
 * The composable runs inside the setup of a component that renders nothing, so that its watchers
 * and hooks have an owner.
 */
function open() {
  let sheet: ReturnType<typeof useSpreadsheet> | undefined
  mount({ setup: () => ((sheet = useSpreadsheet()), () => null) })
  if (!sheet) throw new Error('There is no sheet.')
  return sheet
}

/**
 * The order of the fields matters, because entering one can empty others: the asset clears the
 * meter association and so has to come first. Values that a test overrides keep their place in
 * that order.
 */
function fillIn({ enter }: ReturnType<typeof useSpreadsheet>, values: DataRecord = {}) {
  const row = { assetId: 1, meterAssociationId: 2, siteId: 1, partStoreId: 4, partId: 3, reading: 500, quantity: 40 }
  for (const [field, value] of Object.entries({ ...row, ...values })) enter(field, value)
}

it('stores fuel and reading once, however often the reading fails, and takes both back with the row', async () => {
  const sheet = open()
  const { post } = ApiService
  // A save with fuel posts twice, first the usage and then the reading. The first post therefore
  // gets the usual answer and the second is rejected. A rejected call never reaches `take`, so it
  // leaves no entry in `sent`.
  const failOnce = () =>
    vi
      .mocked(post)
      .mockImplementationOnce(vi.mocked(post).getMockImplementation()!)
      .mockRejectedValueOnce({ status: 500 })
  fillIn(sheet)
  failOnce()
  await expect(sheet.save()).rejects.toMatchObject({
    message: expect.stringMatching(/fuel is saved/),
    failure: { status: 500 },
  })
  expect(sheet.row.value).toMatchObject({ quantity: 40, responseType: 'error' })
  await sheet.save()
  // The failed save has left the ids 9 and 8 in the row, which turns the second save into a put
  // instead of another post.
  expect(sent).toEqual(['post createWithInventoryTransaction', 'put 9 updateWithInventoryTransaction', 'reading of 9'])
  expect(sheet.saved.value).toMatchObject([{ quantity: 40, responseType: 'success' }])
  expect(sheet.row.value).toMatchObject({ assetId: 1, partStoreId: 4, partId: 3, quantity: null, reading: null })

  sent = []
  sheet.enter('quantity', 30)
  sheet.enter('reading', 600)
  failOnce()
  await expect(sheet.save()).rejects.toThrow('The fuel is saved')
  await sheet.cancel()
  // The failed reading is missing here. The delete is sent because the row already holds usage 9.
  expect(sent).toEqual(['post createWithInventoryTransaction', 'delete 9 deleteWithInventoryTransaction'])
  expect(sheet.row.value).toMatchObject({ quantity: null, inEdit: true })
})

it('marks a reading that the service doubts', async () => {
  stored.suspect = true
  const sheet = open()
  // Without a part and a quantity there is no fuel to store, so the reading goes out alone and its
  // usage is null.
  fillIn(sheet, { partId: null, quantity: null })
  await sheet.save()
  const text = 'The meter reading of 500 was not valid and was marked suspect.'
  expect(sent).toEqual(['reading of null'])
  expect(toasts.map((toast) => toast.text)).toEqual([text])
  expect(sheet.saved.value).toMatchObject([{ responseType: 'warning', responseMessage: text }])
})

const [diesel, petrol] = [{ partTypeId: 7 }, { partTypeId: 8 }]
it.each<[string, DataRecord, DataRecord]>([
  ['that takes the same fuel', diesel, { partId: 3, readMeterId: 6 }],
  ['that takes another', petrol, { partId: null, readMeterId: 6 }],
])('keeps what was typed for a wrong asset when it becomes one %s', (_, asset, expected) => {
  const sheet = open()
  fillIn(sheet)
  Object.assign(sheet.row.value, { asset: diesel, part: diesel, meterAssociation: { meterId: 6 } })
  // Stands for the record of the new asset, which has to be in the row before `enter` compares its
  // fuel type with that of the part: 7 and 7 keep the part, 8 and 7 clear it.
  sheet.row.value.asset = asset
  sheet.enter('assetId', 5)
  const kept = { assetId: 5, meterAssociationId: null, reading: 500, siteId: 1, partStoreId: 4, quantity: 40 }
  expect(sheet.row.value).toMatchObject({ ...kept, ...expected })
  // A reading typed for the present asset is no longer tied to the earlier meter 6.
  sheet.enter('reading', 510)
  expect(sheet.row.value.readMeterId).toBeUndefined()
})

it('takes nothing over for another asset, and keeps what was typed while that was looked up', async () => {
  const sheet = open()
  fillIn(sheet)
  await sheet.save()
  // The row as the lookup of the asset began, with its reading still null. As 700 differs from
  // that, it counts as read at the new asset, and no earlier meter is remembered.
  const asOf = { ...sheet.row.value }
  sheet.enter('reading', 700)
  sheet.enter('quantity', 30)
  sheet.enter('assetId', 5, asOf)
  await flushPromises()
  const dropped = { siteId: null, partStoreId: null, partId: null, readMeterId: undefined }
  expect(sheet.row.value).toMatchObject({ assetId: 5, reading: 700, quantity: 30, ...dropped })
})
