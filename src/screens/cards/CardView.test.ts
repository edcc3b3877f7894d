import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, inject } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { cardHostKey } from '../../core/contexts'
import { toasts } from '../../core/messages'
import { registerComponents } from '../../core/registry'
import CardView from './CardView.vue'

const Tile = defineComponent({
  props: { view: { type: Object, required: true } },
  template: '<p>{{ view.title }} {{ view.width }} {{ view.parameters?.contentId }}</p>',
})
const Host = { setup: () => ({ host: inject(cardHostKey) }), template: '<p>{{ host?.cardName }}</p>' }
registerComponents({ Tile: async () => ({ default: Tile }), Host: async () => ({ default: Host }) })

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
})

const show = async (props: object) => {
  const view = mount(CardView, { props: { view: { name: 'tile', definition: 'photo', width: '50%' }, ...props } })
  await flushPromises()
  return view
}

it('shows the stored view in the size of its cell, with the record of the chosen row', async () => {
  const data = { foreignKeyId: 'assetId' }
  vi.spyOn(ApiService, 'fetchView').mockResolvedValue(answer({ name: 'tile', title: 'Photo', width: '9px', data }))
  const view = await show({ parameters: { item: { assetId: 7 } } })
  expect(view.get('p').text()).toBe('Photo 50% 7')

  await view.setProps({ parameters: { item: { assetId: 8 } } })
  expect(view.get('p').text()).toBe('Photo 50% 8')
})

it('shows a stored view without data as it is', async () => {
  vi.spyOn(ApiService, 'fetchView').mockResolvedValue(answer({ name: 'tile', title: 'Note' }))
  const view = await show({ parameters: { item: { assetId: 7 } } })
  expect(view.get('p').text()).toBe('Note 50%')
  expect(toasts).toEqual([])
})

it('says when the stored view cannot be had, and lifts its cover', async () => {
  vi.spyOn(ApiService, 'fetchView').mockRejectedValue({ status: 500, data: { friendlyMessage: 'Out of order' } })
  const view = await show({})
  expect(toasts.map(({ text }) => text)).toEqual(['Out of order'])
  expect(view.text()).not.toContain('Loading')
})

it('keeps the card around it from what its cell shows', async () => {
  const provide = { [cardHostKey]: { cardName: 'asset-summary' } }
  const view = mount(CardView, { props: { view: { name: 'host' } }, global: { provide } })
  await flushPromises()
  expect(view.get('p').text()).toBe('')
})
