/*
 * Runs `useTableSchema` against a mocked `ApiService.fetchItemList`, which answers by the name of
 * the resource, and checks the properties of the schema that comes out. `columnsOf` does the whole
 * round for one kind of entity. Calls pass a fresh copy of `asset`, as columns once read are kept
 * by entity object: with the same object a later call could skip the service.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { shallowRef } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import type { Entity } from '../../core/types'
import { useTableSchema } from './useTableSchema'

const text = { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' }
/**
 * The hidden field `x` matches no column and must not add one, or the exact lists of keys below
 * would show it.
 */
const answers: Record<string, unknown[]> = {
  customfields: [{ customFieldName: 'Tire Size / Front', fieldType: { dataType: text } }],
  meters: [{ meterName: 'Hours' }],
  hiddenfields: [{ entityProperty: { entityPropertyName: 'SerialNumber' } }, { customField: { customFieldName: 'x' } }],
}
const asset = { entityId: 1, entityName: 'Vantrel.Asset', isTemplated: true } as Entity

async function columnsOf(entity: string) {
  const properties = { serialNumber: { listVisible: true } }
  const { tableSchema, fetchColumns } = useTableSchema(shallowRef({ name: 'x', entity, properties }))
  // Without a list of fields this waits for custom fields and meters, but not for what is hidden.
  await fetchColumns({ ...asset })
  // The other columns may follow.
  await vi.waitFor(() => expect(tableSchema.value?.properties.serialNumber.listVisible).toBe(false))
  return tableSchema.value?.properties
}

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => answer(answers[resource]))
})

it('adds columns for custom fields and, for assets, for meters', async () => {
  expect(await columnsOf('Asset')).toMatchObject({
    Tire_Size___Front: { title: 'Tire Size / Front', type: 'string', inputType: 'InputText', width: 150 },
    Hours_Reading: { title: 'Current Hours Reading', type: 'number', width: 175 },
    Hours_Last_Updated: { title: 'Current Hours Reading Time', type: 'date', format: 'g' },
  })
  expect(Object.keys((await columnsOf('Task')) ?? {})).toEqual(['serialNumber', 'Tire_Size___Front'])
})

it('waits for the columns of meters where the list may name them', async () => {
  let answerMeters = () => {}
  vi.mocked(ApiService.fetchItemList).mockImplementation(async (_area, resource) => {
    if (resource === 'meters') await new Promise<void>((resolve) => (answerMeters = resolve))
    return answer(answers[resource])
  })
  const schema = { name: 'x', entity: 'Asset', properties: { serialNumber: {} } }
  const { tableSchema, fetchColumns } = useTableSchema(shallowRef(schema))
  // Neither field can be a missing column, one being in the schema and the other of a related
  // record, so the wait ends after 100 ms with the meters unanswered.
  await fetchColumns({ ...asset }, ['serialNumber', 'site.name'])
  expect(tableSchema.value?.properties).not.toHaveProperty('Hours_Reading')

  const reading = fetchColumns({ ...asset }, ['serialNumber', 'Hours_Reading'])
  // At 200 ms the answer comes after the 100 ms limit, so a call that stopped there would lack
  // `Hours_Reading`.
  setTimeout(() => answerMeters(), 200)
  await reading
  expect(tableSchema.value?.properties).toHaveProperty('Hours_Reading')
})

it('goes without the columns that could not be read', async () => {
  vi.mocked(ApiService.fetchItemList).mockImplementation(async (_area, resource) => {
    if (resource === 'customfields') throw new Error('Network Error')
    return answer(answers[resource])
  })
  // The failure is caught within its own read, so the hidden fields still arrive and `columnsOf`
  // gets past its wait.
  expect(Object.keys((await columnsOf('Task')) ?? {})).toEqual(['serialNumber'])
  expect(toasts.map(({ text }) => text)).toEqual(['Network Error'])
})
