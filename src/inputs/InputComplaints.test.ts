/*
 * Checks that the complaint field can load its list again after a failure, and that it names a
 * stored complaint which the list lacks. The ApiService methods are replaced before mounting, and
 * showing a stored complaint must write nothing.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import InputComplaints from './InputComplaints.vue'
import { mountInput } from './mountInput.fixture'
import StoredChoice from './StoredChoice.vue'

it('reads the complaints for the first form that needs them, again after a failure', async () => {
  vi.spyOn(ApiService, 'fetchItemList')
    .mockRejectedValueOnce({ status: 500 })
    .mockResolvedValue(answer([{ complaintId: 6, description: 'Brakes squeal' }]))
  const { input, written } = mountInput(InputComplaints, { title: 'Complaint', modelValue: 6 })
  await flushPromises()
  // The field reports that it is ready even though the first read failed.
  expect(input.getComponent(StoredChoice).emitted('input-ready')).toHaveLength(1)

  await input.get('[aria-label="Load it again"]').trigger('click')
  await flushPromises()
  expect(input.get('[role=combobox]').text()).toBe('Brakes squeal')
  expect(written).toEqual([])
})

it('names a complaint that is out of use by now', async () => {
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([{ complaintId: 6, description: 'Brakes squeal' }]))
  // The list holds complaint 6 only, so the text for 9 has to come from reading that single item.
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ complaintId: 9, description: 'Radio is out of order' }))
  const { input, written } = mountInput(InputComplaints, { title: 'Complaint', modelValue: 9 })
  await flushPromises()
  expect(input.get('[role=combobox]').text()).toBe('Radio is out of order')
  expect(written).toEqual([])
})
