/*
 * Mounts the list of open months with a stubbed table, opens one month and presses the last
 * button. It checks that the end date stored meanwhile is sent, not the empty one of the row.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useEntities } from '../../core/stores/entities'
import DataTable from '../../lists/table/DataTable.vue'
import OpenAccountingMonths from './OpenAccountingMonths.vue'

const entity = { entityId: 379, service: '', resource: '', friendlyName: '', primaryKey: '' }
const month = { accountingMonthId: 4, periodStartDate: '2026-12-01', periodEndDate: null }

it('leaves a month closed that a colleague has closed while it was open here', async () => {
  setActivePinia(createPinia())
  vi.spyOn(useEntities(), 'requireEntity').mockResolvedValue({ ...entity, entityName: '' })
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ name: 'accounting-month', properties: {} }))
  // The row in the list still has null as its end date, while the fetched record already has one.
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ ...month, periodEndDate: '2026-12-31' }))
  const send = [vi.spyOn(ApiService, 'putItemAction'), vi.spyOn(ApiService, 'updateItem')]
  for (const call of send) call.mockResolvedValue(answer({}))

  const months = mount(OpenAccountingMonths, { global: { stubs: { DataTable: true } } })
  // The answers must have arrived first, as `getComponent` throws when there is no table.
  await flushPromises()
  months.getComponent(DataTable).vm.$emit('show-details', month)
  await flushPromises()
  await months.findAll('button').at(-1)?.trigger('click')
  await vi.waitFor(() => expect(months.findComponent(DataTable).exists()).toBe(true))
  // Keeps the last argument of each call, by spy: one call of `putItemAction`, none of
  // `updateItem`.
  expect(send.map((call) => call.mock.calls.map((sent) => sent.at(-1)))).toEqual([
    [{ periodEndDate: '2026-12-31' }],
    [],
  ])
})
