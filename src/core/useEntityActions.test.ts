/*
 * Checks what passes between windows over the 'entity-actions' channel. A second
 * `BroadcastChannel` of that name plays the other window: what it posts should reach the entities
 * store, and `heard` collects what this window sends out.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from './api/answer.fixture'
import { ApiService } from './api/ApiService'
import { useAuth } from './stores/auth'
import { useEntities } from './stores/entities'
import type { Entity } from './types'
import { announce, announceFromElsewhere, shareEntityActions } from './useEntityActions'

const workRequest: Entity = {
  entityId: 159,
  entityName: 'Vantrel.WorkRequest',
  service: 'maintenance',
  resource: 'workrequests',
  friendlyName: 'Work Request',
  primaryKey: 'workRequestId',
}

it('tells the other windows what is done in this one, and only that', async () => {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([workRequest]))
  // Makes the entity known to the store, so that the id 159 can be expected below although the
  // message carries -1.
  await useEntities().fetchEntity('workrequests')
  const other = new BroadcastChannel('entity-actions')
  const heard: unknown[] = []
  other.onmessage = ({ data }) => heard.push(data.itemId)
  mount({ setup: shareEntityActions, template: '<i />' })

  const done = { action: 'update', entityName: 'Vantrel.WorkRequest' }
  // Where no screen has shown such records, their kind has no id.
  other.postMessage({ ...done, entityId: -1, itemId: 1 })
  await vi.waitFor(() => expect(useEntities().actions).toMatchObject([{ ...done, entityId: 159, itemId: 1 }]))
  announceFromElsewhere('Vantrel.WorkRequest', 'update', 2)
  announce('Vantrel.WorkRequest', 'fetch', 3)
  announce('Vantrel.WorkRequest', 'update', 4)
  // Messages arrive in the order they were posted, so 2 or 3, had they been sent, would stand
  // before 4.
  await vi.waitFor(() => expect(heard).toEqual([4]))

  useAuth().interrupted = 'jsmith'
  other.postMessage({ ...done, itemId: 5 })
  // That nothing happens can't be waited for, so the message gets 50 ms to arrive. The newest
  // action stands first and must still be 4, because 5 came while `interrupted` was set.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(useEntities().actions[0].itemId).toBe(4)
  other.close()
})
