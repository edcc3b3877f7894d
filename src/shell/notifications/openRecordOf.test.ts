/*
 * Checks which card a message's entity and key lead to, with the service's answer and the
 * navigation mocked. Success is one visit to the card; each refusal must reject with the same
 * words and visit nothing.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { navigate } from '../../core/navigation'
import { useSecurity } from '../../core/stores/security'
import { openRecordOf } from './openRecordOf'

const workOrder = {
  entityId: 7,
  entityName: 'Vantrel.WorkOrder',
  friendlyName: 'Preventive Work Order',
  service: 'maintenance',
  resource: 'workorders',
  primaryKey: 'workOrderId',
}

beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  vi.spyOn(navigate, 'visit').mockResolvedValue(true)
  // The only card this person may open. Its name is the friendly name in lower case with hyphens,
  // followed by "-details".
  useSecurity().setUserPermissions([{ name: 'preventive-work-order-details', permissionTypeId: 3 }])
})

it('opens the card that is named after the kind of record', async () => {
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([workOrder]))
  await openRecordOf(7, 31)
  expect(navigate.visit).toHaveBeenCalledExactlyOnceWith('preventive-work-order-details', { contentId: 31 })
})

// Each case breaks one condition and keeps the others. In the last, the name leads to
// purchase-order-details, which the setup doesn't permit.
it.each([
  ['a kind of record that the service does not know', [], 31],
  ['a message without the key of its record', [workOrder], null],
  ['a record that the person may not open', [{ ...workOrder, friendlyName: 'Purchase Order' }], 31],
])('opens nothing for %s', async (_case, entities, referenceId) => {
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer(entities))
  await expect(openRecordOf(7, referenceId)).rejects.toThrow('The record of this message is not available.')
  expect(navigate.visit).not.toHaveBeenCalled()
})
