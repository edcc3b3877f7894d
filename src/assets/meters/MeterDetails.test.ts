/*
 * Follows one meter through changes of its type and measures, and checks after each which of the
 * two measures is locked and which values remain.
 */
import { mount } from '@vue/test-utils'
import { nextTick, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import MeterDetails from './MeterDetails.vue'

// Prints the names of the readonly fields as a JSON list, which the test parses again.
vi.mock('../../screens/form/SpecificationForm.vue', () => ({
  default: { props: ['rules'], template: '<p>{{ Object.keys(rules).filter((name) => rules[name].readonly) }}</p>' },
}))

const [imperial, metric] = ['imperialMeasureTypeId', 'metricMeasureTypeId']

it('works out anew with each change which measures can be set', async () => {
  const item = reactive({ meterTypeId: null, [imperial]: 3, [metric]: null })
  const form = mount(MeterDetails, { props: { item, schema: { name: 'meter', properties: {} } } })
  const locked = async (change: object) => {
    Object.assign(item, change)
    await nextTick()
    return JSON.parse(form.text())
  }
  // Without a type both are locked, and the imperial 3 is cleared.
  expect(await locked({})).toEqual([imperial, metric])
  expect(item[imperial]).toBeNull()
  expect(await locked({ meterTypeId: 1 })).toEqual([])
  // One filled measure locks the empty one; with both filled neither is locked, until one is
  // emptied.
  expect(await locked({ [metric]: 5 })).toEqual([imperial])
  expect(await locked({ [imperial]: 4 })).toEqual([])
  expect(await locked({ [metric]: null })).toEqual([metric])
  expect(await locked({ meterTypeId: null })).toEqual([imperial, metric])
  expect(item).toEqual({ meterTypeId: null, [imperial]: null, [metric]: null })
})
