/*
 * Checks when the identifier list reads its rows again and when it stores a new one. The block is
 * mounted for record 7 of entity 1 with an empty list, and the tests count the calls to the
 * service.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useEntities } from '../../core/stores/entities'
import InputDropDown from '../../inputs/InputDropDown.vue'
import BarcodesList from './BarcodesList.vue'

async function open() {
  setActivePinia(createPinia())
  const read = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  const props = { view: { name: 'BarcodesList' }, item: {}, entityId: 1, referencedEntityId: 7 }
  // Elements take the focus only when they are part of the document, and the second test depends
  // on moving it.
  const block = mount(BarcodesList, { props, attachTo: document.body })
  await flushPromises()
  return { block, read }
}

it('reads again when this record has changed, not for others', async () => {
  const { read } = await open()
  const entity = { entityId: 1, entityName: '', service: '', resource: '', friendlyName: '', primaryKey: '' }
  // Mounting has read once. A change to record 8 leaves it at that, and one to record 7 brings the
  // count to 2.
  for (const [itemId, reads] of [
    [8, 1],
    [7, 2],
  ]) {
    useEntities().updateEntityActions({ action: 'update', itemId, entity })
    expect(read).toHaveBeenCalledTimes(reads)
  }
})

it('stores a new identifier once, as soon as it is complete or when Save is pressed after a failure', async () => {
  const { block } = await open()
  // Only the first attempt fails, which leaves the form open for the second.
  const create = vi.spyOn(ApiService, 'createItem').mockRejectedValueOnce(new Error('refused'))
  await block.get('[aria-label="Add Identifier"]').trigger('click')
  block.getComponent(InputDropDown).vm.$emit('update:modelValue', 3)
  const enter = async (text: string) => {
    const field = block.get<HTMLInputElement>('input')
    field.element.focus()
    await field.setValue(text)
  }
  await enter('A-1')
  // The text is complete, but the focus is still in the field, so nothing may be stored yet.
  expect(create).not.toHaveBeenCalled()
  await block.get('form').trigger('submit')
  await flushPromises()
  expect(create).toHaveBeenCalledOnce()

  create.mockResolvedValue(answer({}))
  await enter('A-2')
  const save = block.findAll('button').find((button) => button.text() === 'Save')
  // The press takes the focus from the field.
  save?.element.focus()
  // Both losing the focus and the click can start storing 'A-2', and the list of calls below
  // allows just one for it.
  await save?.trigger('click')
  await flushPromises()
  expect(create.mock.calls.map(([, , { customIdentifierId, value }]) => [customIdentifierId, value])).toEqual([
    [3, 'A-1'],
    [3, 'A-2'],
  ])
  expect(block.find('form').exists()).toBe(false)
})
