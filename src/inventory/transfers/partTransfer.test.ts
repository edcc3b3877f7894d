/*
 * Begins a transfer on a part, on a storeroom or on nothing, posts it, and looks at the chosen
 * form schema and at the body that was sent. The store and the mocked dispositions must be in
 * place before `newTransfer` runs, since it throws when it finds no completed disposition.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useWorkflows } from '../../core/stores/workflows'
import type { DataRecord } from '../../core/types'
import { newTransfer, postTransfer, transferSchemaName } from './partTransfer'

const status = { statusId: 1, name: 'Closed' }
const completed = { dispositionId: 2, dispositionName: 'Completed', statusId: 1, status }

it.each<[string, DataRecord | undefined, string, DataRecord]>([
  ['a part', { partId: 5, manufacturerIdentifier: 'T-1' }, 'part-transfer-part', { part: 5, from: null }],
  ['a storeroom', { partStoreId: 9, name: 'Shed' }, 'part-transfer-part-store', { part: null, from: 9 }],
  ['nothing', undefined, 'part-transfer', { part: null, from: null }],
])('begins on %s, and names the part in its line alone', async (_, record, schema, { part, from }) => {
  setActivePinia(createPinia())
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([completed])
  const post = vi.spyOn(ApiService, 'post').mockResolvedValue(answer({}))
  await postTransfer(newTransfer(record))

  expect(transferSchemaName(record)).toBe(schema)
  const [, body] = post.mock.calls[0]
  expect(body).toMatchObject({
    transferFromPartStoreId: from,
    inventoryTransactionDetailModels: [{ partId: part, quantity: 1 }],
  })
  // `postTransfer` takes the part and its quantity out of the model and puts them into the single
  // detail line, so they must not appear a second time at the top.
  expect(body).not.toHaveProperty('partId')
  expect(body).not.toHaveProperty('quantity')
})
