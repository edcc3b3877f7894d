import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { useEntities } from './stores/entities'
import { announce, announceFromElsewhere, shareEntityActions } from './useEntityActions'

it('tells the other windows what is done in this one, and only that', async () => {
  setActivePinia(createPinia())
  const other = new BroadcastChannel('entity-actions')
  const heard: unknown[] = []
  other.onmessage = ({ data }) => heard.push(data.itemId)
  mount({ setup: shareEntityActions, template: '<i />' })

  const done = { action: 'update', entityId: 159, entityName: 'Vantrel.WorkRequest' }
  other.postMessage({ ...done, itemId: 1 })
  await vi.waitFor(() => expect(useEntities().actions).toMatchObject([{ ...done, itemId: 1 }]))
  announceFromElsewhere({ ...done, itemId: 2 })
  announce('Vantrel.WorkRequest', 'fetch', 3)
  announce('Vantrel.WorkRequest', 'update', 4)
  await vi.waitFor(() => expect(heard).toEqual([4]))
  other.close()
})
