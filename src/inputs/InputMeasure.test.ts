/*
 * Checks how the measure input picks a measure for a line from the part on it: the part's own
 * measure or one it converts to. `open` mocks both reads, mounts the input on a reactive item and
 * waits for the first answers. The tests then compare what was written, what is offered and
 * whether the part had to be fetched.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import type { DataRecord } from '../core/types'
import InputDropDown from './InputDropDown.vue'
import InputMeasure from './InputMeasure.vue'
import { mountInput } from './mountInput.fixture'

const measure = (measureId: number) => ({ measureId, measureName: `Measure ${measureId}`, measureTypeId: 1 })
const resource = { value: 'measureId', text: 'measureName', sourceValue: 'partId' }

async function open(item: DataRecord, isNew: boolean) {
  // The first group has no `items` and the second has none in them, so the input must get past
  // both to reach measures 1 and 2.
  const groups = [{}, { items: [] }, ...[1, 2].map((id) => ({ items: [{ measure: measure(id) }] }))]
  const conversions = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(groups))
  // A fetched part has a measure of its own number, so that part 7 brings Measure 7.
  const parts = vi
    .spyOn(ApiService, 'fetchItem')
    .mockImplementation(async (_area, _resource, id) => answer({ partId: id, measure: measure(Number(id)) }))
  const props = { title: 'Measure', modelValue: item.measureId, item, resource, field: 'measureId' }
  const mounted = mountInput(InputMeasure, props, isNew)
  await flushPromises()
  const offered = () => {
    const list = mounted.input.getComponent(InputDropDown).props('data')
    return list?.map(({ measureId }) => measureId)
  }
  return { ...mounted, offered, conversions, parts }
}

// The part's own measure is 2 and the conversions add 1. On a new line null and 9 therefore become
// 2, while 1 stays; a stored line is written to in neither case.
it.each([
  ['fills in the part’s own', true, null, [2]],
  ['keeps another that fits', true, 1, []],
  ['replaces one that does not fit', true, 9, [2]],
  ['adds nothing to a stored line', false, null, []],
  ['keeps what a stored line has', false, 9, []],
])('%s', async (_, isNew, measureId, changes) => {
  const item = reactive({ partId: 2, part: { partId: 2, measure: measure(2) }, measureId, measure: undefined })
  const { input, written, offered, parts } = await open(item, isNew)
  expect(written).toEqual(changes)
  // The part's own measure leads, although the conversions name 1 before 2.
  expect(offered()?.slice(0, 2)).toEqual([2, 1])
  expect(parts).not.toHaveBeenCalled()
  expect(input.emitted('input-ready')).toHaveLength(1)
})

it('follows the part, and can try again', async () => {
  const item = reactive({ partId: 2, part: { partId: 2, measure: measure(2) }, measureId: 9 })
  const { input, written, conversions, parts } = await open(item, false)
  // Set after opening, so that it hits the next read only; the one after that gets the groups
  // again.
  conversions.mockRejectedValueOnce({ status: 500 })
  // The item still holds the object of part 2, which no longer matches, so part 7 has to be
  // fetched.
  item.partId = 7
  await flushPromises()
  expect(input.text()).toContain('This could not be loaded')
  expect(written).toEqual([])

  await input.get('[aria-label="Load it again"]').trigger('click')
  await flushPromises()
  expect(parts.mock.lastCall?.[2]).toBe(7)
  expect(written).toEqual([7])
  expect(input.get('[role=combobox]').text()).toBe('Measure 7')
})
