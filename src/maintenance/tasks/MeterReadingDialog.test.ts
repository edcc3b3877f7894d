/*
 * Checks when an unchanged figure of 120 is the reading already stored and when it is a new one.
 * The dialog is given the task, the order and perhaps an answer from a failed save, and reads the
 * last and a blank reading from mocked calls. The test confirms without touching the figure and
 * looks at the id and time in the save event.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey } from '../../core/contexts'
import type { DataRecord } from '../../core/types'
import MeterReadingDialog from './MeterReadingDialog.vue'

/**
 * The stored reading was taken at the first time and a blank one proposes the second, so the time
 * tells which of them an answer came from.
 */
const [before, now] = [new Date('2026-12-31T15:00Z'), new Date('2027-01-02T15:00Z')]
const meterAssociation = { meter: { meterName: 'Hours', meterMethodId: 1 } }
const physicalMeter = { physicalMeterId: 6, meterAssociationId: 8, meterAssociation }
/** The order's last reading. */
const last = { meterReadingId: 4, reading: 120, readingTime: before, workOrderId: 9, physicalMeter }
const task = { workRequest: { assetId: 3, pmInterval: { pmIntervalTypeStandard: { measureId: 5 } } } }
const failed = { meterReadingId: 0, physicalMeterId: 6, reading: 120 }
/**
 * These are matched in part: the stored reading has to keep key 4 and its time, a new one has key
 * 0 and, unless a case adds it, any time.
 */
const [stored, another] = [{ meterReadingId: 4, readingTime: before }, { meterReadingId: 0 }]

// With a failed answer, its time decides. Equal to that of the last reading, it was stored after
// all and key 4 comes back; two days later, it was not, and key 0 is sent.
it.each<[string, string, DataRecord | undefined, string | undefined, DataRecord]>([
  ['completes a task', 'In Progress', undefined, undefined, { ...another, readingTime: now }],
  ['saves a completed task once more', 'Completed', undefined, undefined, stored],
  ['does so with a time of their own', 'Completed', undefined, '2027-01-01T08:00', another],
  ['tries again after a lost answer', 'In Progress', { ...failed, readingTime: before }, undefined, stored],
  ['tries again what was not stored', 'Completed', { ...failed, readingTime: now }, undefined, another],
])('takes the same figure for the same reading only where it is: somebody %s', async (...given) => {
  const [, dispositionName, entered, time, expected] = given
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([last]))
  vi.spyOn(ApiService, 'fetchNewItem').mockImplementation(async () => answer({ meterReadingId: 0, readingTime: now }))
  const dialog = mount(MeterReadingDialog, {
    props: { item: task, workOrderId: 9, entered },
    global: { provide: { [detailsScreenKey as symbol]: { original: { disposition: { dispositionName } } } } },
  })
  // Searches the whole document body, not the wrapper, and tries again until the element is there,
  // since the dialog appears only after its readings have arrived.
  const find = <Found extends HTMLElement>(selector: string) =>
    vi.waitUntil(() => document.body.querySelector<Found>(selector))
  const field = await find<HTMLInputElement>('input[type=datetime-local]')
  // The selector passes over a disabled button, so this also waits until the dialog can be
  // answered.
  const button = await find<HTMLButtonElement>('.answers button:not(.disabled)')
  // Setting the value from a script fires no event, so the input event is sent by hand to make the
  // dialog notice it.
  if (time) {
    field.value = time
    field.dispatchEvent(new Event('input'))
  }
  button.click()
  await vi.waitFor(() => expect(dialog.emitted('save')).toMatchObject([[expected]]))
})
