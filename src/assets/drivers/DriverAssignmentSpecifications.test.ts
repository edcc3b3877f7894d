/*
 * Checks when a driver assignment asks for meter readings and when it marks its stop time as a
 * fault. Every test opens the component on a reactive record and then reads two facts from the
 * page through shown: whether the meters are visible and whether an error message exists. Changes
 * go into the record itself, as a form around it would make them.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { reactive } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { schemaToEditMetadata } from '../../core/schemaFields'
import type { DataRecord } from '../../core/types'
import DriverAssignmentSpecifications from './DriverAssignmentSpecifications.vue'

// Leaves a bare paragraph to look for, so that no readings are requested here.
vi.mock('../meters/MeterReadings.vue', () => ({ default: { template: '<p class="meters" />' } }))

beforeEach(() => setActivePinia(createPinia()))

const time = (title: string) => ({ title, type: 'date', inputType: 'InputDateTime', detailVisible: true })
const schema = {
  name: 'persons-assets',
  entityId: 'personsAssetsId',
  properties: { startTime: time('Start Time'), stopTime: time('Stop Time') },
}

async function open(record: DataRecord) {
  // Reactive, so that a stop time assigned later reaches the mounted component.
  const item = reactive(record)
  const editMetadata = schemaToEditMetadata(schema)
  // isVisible needs the elements to be in the document to judge them properly.
  const view = mount(DriverAssignmentSpecifications, { props: { schema, item, editMetadata }, attachTo: document.body })
  await flushPromises()
  const shown = async () => {
    await flushPromises()
    // Being in the page is not enough, as the meters may be there but hidden.
    return {
      meters: view.findAll('.meters').some((meters) => meters.isVisible()),
      fault: view.find('.error-message').exists(),
    }
  }
  return { item, shown }
}

const eight = '2026-03-05T08:00:00'
const nine = '2026-03-05T09:00:00'

// A key of 0 marks a new assignment. The last row had its stop before it was opened, so nothing
// changes hands now.
it.each<[string, DataRecord, boolean]>([
  ['a new one', { personsAssetsId: 0, assetId: 3, startTime: eight, stopTime: null }, true],
  ['a new one without an asset', { personsAssetsId: 0, assetId: null, startTime: eight, stopTime: null }, false],
  ['one that goes on', { personsAssetsId: 7, assetId: 3, startTime: eight, stopTime: null }, false],
  ['one that has ended', { personsAssetsId: 7, assetId: 3, startTime: eight, stopTime: nine }, false],
])('%s asks for the meters only when the asset changes hands', async (_, record, meters) => {
  const { shown } = await open(record)
  expect(await shown()).toEqual({ meters, fault: false })
})

it('marks a stop that is not after the start, until it is mended', async () => {
  const { item, shown } = await open({ personsAssetsId: 7, assetId: 3, startTime: nine, stopTime: null })
  // One record passes through all three stops. A stop equal to the start of 09:00 is still a
  // fault; 09:01 mends it, and the meters appear because the running assignment now ends.
  for (const [stopTime, fault] of [
    [eight, true],
    [nine, true],
    ['2026-03-05T09:01:00', false],
  ] as const) {
    item.stopTime = stopTime
    expect(await shown()).toEqual({ meters: !fault, fault })
  }
})
