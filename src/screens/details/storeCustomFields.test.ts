/*
 * Runs the one-by-one path against spied service calls that log what reaches them. The same fields
 * and item are stored twice, the first time with a failure, so the second log shows what the first
 * run left behind in the fields.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import type { CustomFieldValue, DataRecord } from '../../core/types'
import { storeCustomFields } from './storeCustomFields'

/**
 * An id of 0 stands for a value that isn't stored yet, so storing it creates one.
 */
const field = (entityCustomFieldValueId: number, customFieldName: string, value: string | null): CustomFieldValue => ({
  entityCustomFieldValueId,
  customFieldId: entityCustomFieldValueId,
  customField: { customFieldName, fieldTypeId: 1 },
  value,
  storedValue: value,
})

/** What the service has received, as "create Row 2". */
let calls: string[]

beforeEach(() => {
  calls = []
  const store = (action: string, item: DataRecord, id: number) => {
    calls.push(`${action} ${id} ${item.value}`)
    return answer<DataRecord>({ ...item, entityCustomFieldValueId: id })
  }
  // A created value gets 77, which the second run must send back as an update.
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, __, item) => store('create', item, 77))
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_, __, id, item) => store('update', item, Number(id)))
  vi.spyOn(ApiService, 'deleteItem').mockImplementation(async (_, __, id) => {
    // Nobody can delete it twice.
    if (calls.includes(`delete ${id}`)) throw new Error('There is no such value.')
    calls.push(`delete ${id}`)
    return answer({})
  })
})

it('stores the values of a record without a template one by one, and goes on after a failure', async () => {
  const fields = [
    field(1, 'Bin Color', 'red'),
    field(0, 'Counted By', null),
    field(0, 'Row', null),
    field(4, 'Lot', 'a'),
  ]
  // Without a `templateId` member, the values go one by one.
  const item = { Bin_Color: '', Counted_By: null, Row: '2', Lot: 'b' }

  // Only the first update fails, which is that of Lot, as Row is created. It replaces the logging
  // mock for that call, so no "update 4" is logged.
  vi.mocked(ApiService.updateItem).mockRejectedValueOnce('Not now')
  await expect(storeCustomFields(fields, item, 12)).rejects.toBe('Not now')
  expect(calls).toEqual(['delete 1', 'create 77 2'])

  const stored = await storeCustomFields(fields, item, 12)
  // The first run has set Bin Color's id to 0 and Row's to 77: nothing is deleted again, and Row
  // is updated rather than created twice.
  expect(calls.slice(2)).toEqual(['update 77 2', 'update 4 b'])
  expect(stored?.map(({ entityCustomFieldValueId, value }) => [entityCustomFieldValueId, value])).toEqual([
    [0, null],
    [0, null],
    [77, '2'],
    [4, 'b'],
  ])
})
