/*
 * Checks when the assets of a campaign may be chosen, which query the choice starts with and which
 * one is stored. The table is a stub, so the tests play its part: they read the props it is given
 * and emit its events for a changed query and for rows that have arrived. `open` mounts the block
 * and `choose` brings up the table, which has to be there before any of its events can be emitted.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { textFromBase64 } from '../../core/browser/base64'
import { answerQuestion, questions } from '../../core/messages'
import { useWorkflows } from '../../core/stores/workflows'
import type { QueryFilter } from '../../core/types'
import DataTable from '../../lists/table/DataTable.vue'
import CampaignAssets from './CampaignAssets.vue'

/**
 * One name has a dot and the other a real underscore. The table writes both with underscores, so
 * turning every underscore into a dot would spoil `Tire_Size`.
 */
const schema = {
  name: 'asset',
  service: 'assets',
  resource: 'assets',
  properties: { 'site.name': {}, Tire_Size: {} },
}
const expands = [{ name: 'Site' }]
const relationships = {
  campaignAssets: { defaults: { operation: {} } },
  assets: { model: 'asset', defaults: { operation: { page: 1, amount: 50, expands } } },
}

async function open(dispositionName: string, status: string, operationJson: string | null = null) {
  const disposition = { dispositionId: 4, dispositionName, statusId: 1, status: { statusId: 1, name: status } }
  // The item has only the disposition's id, 4; its name and status come from this store. The spy
  // needs the active Pinia that `beforeEach` sets.
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([disposition])
  const block = mount(CampaignAssets, {
    props: {
      view: { name: 'CampaignAssets', relationships },
      item: { campaignId: 9, dispositionId: 4, operationJson },
      entityId: 307,
    },
    global: { stubs: { DetailList: true, DataTable: true } },
  })
  const button = (label: string) => block.find(`[aria-label="${label}"]`)
  const choose = async () => {
    await button('Choose Assets').trigger('click')
    await flushPromises()
    return block.getComponent(DataTable)
  }
  return { block, button, choose }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer(schema))
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([]))
  vi.spyOn(console, 'error').mockReturnValue()
})

// Both the name and the status count, in capitals or not: "Not Submitted" would allow a choice,
// but "CLOSED" prevents it, and "Submitted" prevents it even while the status is open.
it.each([
  ['Preparing', 'Open', true],
  ['not submitted', 'Open', true],
  ['Not Submitted', 'CLOSED', false],
  ['Submitted', 'Open', false],
])('of a campaign that is "%s" and %s can be chosen: %s', async (name, status, canChoose) => {
  const { block, button } = await open(name, status)
  expect(button('Choose Assets').exists()).toBe(canChoose)
  expect(block.text().includes('Assets may not be modified.')).toBe(!canChoose)
})

it('starts with the stored query, whose names may begin with capitals', async () => {
  const condition = { Field: 'site.name', Operator: 'eq', Value: 'North Depot' }
  const stored = { Filter: { Logic: 'and', Filters: [condition] }, GroupBy: null }
  const { choose } = await open('Preparing', 'Open', JSON.stringify(stored))
  // The names of the query lose their capitals while the value "North Depot" keeps them, and a
  // null grouping becomes an empty list. From the defaults the expands are added, but not the page
  // and amount.
  expect((await choose()).props('startOperation')).toEqual({
    filter: { logic: 'and', filters: [{ field: 'site.name', operator: 'eq', value: 'North Depot' }] },
    groupBy: [],
    expands,
  })
})

it('stores the query of the list on show, and only once that has been read', async () => {
  const post = vi.spyOn(ApiService, 'post').mockResolvedValue(answer({}))
  const { block, button, choose } = await open('Preparing', 'Open')
  const table = await choose()
  const save = () => block.get('.commands button')
  const isOffered = () => save().attributes('disabled') === undefined
  // The conditions sit one level down, so nested names have to be converted too. The "ë" shows
  // whether text survives the way through base64 and the address.
  const filterBy = (site: string, size: string): QueryFilter => ({
    logic: 'and',
    filters: [{ logic: 'or', filters: [site, size].map((field) => ({ field, operator: 'eq', value: 'Zoë' })) }],
  })

  expect(isOffered()).toBe(false)
  table.vm.$emit('data-table-fetch-success', [], 1040)
  await flushPromises()
  expect(isOffered()).toBe(true)
  expect(save().text()).toBe('Save 1,040 Assets')
  await save().trigger('click')
  expect(questions).toMatchObject([{ title: 'Save 1,040 Assets?' }])
  answerQuestion(false)
  await flushPromises()
  expect(post).not.toHaveBeenCalled()
  // A changed query blocks saving again until its rows have arrived, as the earlier count belongs
  // to the earlier query.
  table.vm.$emit('operation-updated', { page: 1, amount: 50, filter: filterBy('site_name', 'Tire_Size') })
  await flushPromises()
  expect(isOffered()).toBe(false)
  // No count comes with the rows this time, and the save goes through without a question being
  // answered.
  table.vm.$emit('data-table-fetch-success', [])
  await flushPromises()
  await save().trigger('click')
  await flushPromises()

  // The base is needed only to parse a relative address and is not compared.
  const address = new URL(String(post.mock.lastCall?.[0]), 'https://fleet.example')
  expect(address.pathname + address.search).toMatch(/saveMultipleForCampaign\?campaignId=9&operation=/)
  // Page and amount are gone, and `site_name` has become `site.name` as in the schema, while
  // `Tire_Size` is left alone.
  expect(JSON.parse(textFromBase64(address.searchParams.get('operation') ?? ''))).toEqual({
    filter: filterBy('site.name', 'Tire_Size'),
  })
  // Nobody passes a new item in answer to this, so its `operationJson` is still null. The start
  // query expected below can only be the one that the block kept on saving.
  expect(block.emitted('refresh')).toHaveLength(1)
  expect(button('Choose Assets').exists()).toBe(true)

  // The record may not have been read anew yet.
  expect((await choose()).props('startOperation')).toMatchObject({ filter: filterBy('site.name', 'Tire_Size') })
  // The table has been opened anew and has not reported any rows yet.
  expect(isOffered()).toBe(false)
})
