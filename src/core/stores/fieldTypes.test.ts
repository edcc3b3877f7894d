/*
 * Checks when the field types store takes its list from localStorage and when it asks the service,
 * and that a failed fetch neither counts as a list nor gets stored.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { serve } from '../api/server.fixture'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useFieldTypes } from './fieldTypes'

const text = { dataTypeId: 3, dataTypeName: 'System.String', typeDescription: 'Text' }
const fieldTypes = [{ fieldTypeId: 1, dataTypeId: 3, dataType: text }]

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  vi.useFakeTimers({ now: new Date('2026-05-01T12:00:00Z') })
})
afterEach(() => void vi.useRealTimers())

it('takes the stored list only while it counts for another minute', async () => {
  const request = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(fieldTypes))
  await useFieldTypes().fetchFieldTypes()
  expect(JSON.parse(localStorage.getItem('fieldTypes')!)).toEqual({
    expiration: '2026-05-02T12:00:00.000Z',
    data: fieldTypes,
  })

  // The list expires at 12:00:00. At 11:58:59 a whole minute is left and the stored list is used;
  // at 11:59:30 none is, so a second request goes out. The counts include the first fetch.
  for (const [now, requests] of [
    ['2026-05-02T11:58:59Z', 1],
    ['2026-05-02T11:59:30Z', 2],
  ] as const) {
    vi.setSystemTime(new Date(now))
    // Without a new store the list in memory would answer, and the stored one would never be
    // looked at.
    setActivePinia(createPinia())
    await useFieldTypes().fetchFieldTypes()
    expect(useFieldTypes().dataTypeForFieldType(1)).toEqual(text)
    expect(request).toHaveBeenCalledTimes(requests)
  }
})

it('fetches the whole list after a failure, though a single type was fetched in between', async () => {
  const list = vi.spyOn(ApiService, 'fetchItemList').mockRejectedValueOnce(new Error('away'))
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer(fieldTypes[0]))
  const store = useFieldTypes()
  await expect(store.fetchFieldTypes()).rejects.toThrow('away')
  expect(store.datatype(3)).toBeUndefined()
  await store.fetchFieldType(1)
  // The second call finds the type already held.
  await store.fetchFieldType(1)
  expect(ApiService.fetchItem).toHaveBeenCalledTimes(1)

  list.mockResolvedValue(answer([...fieldTypes, { fieldTypeId: 2, dataTypeId: 3 }]))
  await store.fetchFieldTypes()
  // Only the full list has type 2, so the single type held before did not pass for the list.
  expect(store.fieldType(2)).toBeDefined()
})

it('never stores a page that answered in place of the service', async () => {
  serve(() => ({ body: '<html>', headers: { 'content-type': 'text/html' } }))
  await expect(useFieldTypes().fetchFieldTypes()).rejects.toThrow()
  // The failed fetch rejects before the save is reached.
  expect(localStorage.getItem('fieldTypes')).toBeNull()
})
