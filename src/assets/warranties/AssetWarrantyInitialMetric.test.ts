/*
 * Checks what the card does when the service accepts a new reading but its answer carries no
 * record.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import { navigate } from '../../core/navigation'
import { useEntities } from '../../core/stores/entities'
import AssetWarrantyInitialMetric from './AssetWarrantyInitialMetric.vue'

const entityName = 'Vantrel.AssetWarrantyInitialMetric'

/** In place of the form, which has tests of its own. */
const ContentForm = {
  // Reports a valid form during setup, so that the card can be saved without any fields being
  // filled in.
  setup(_: unknown, { emit }: { emit: (event: string, valid: boolean) => void }) {
    emit('set-valid', true)
    return () => null
  },
}

it('says where to look when the answer does not name the stored reading: another Save would make a second one', async () => {
  setActivePinia(createPinia())
  const entity = { entityId: 1, entityName, service: '', resource: '', friendlyName: '', primaryKey: '' }
  vi.spyOn(useEntities(), 'requireEntity').mockResolvedValue(entity)
  // The request succeeds with empty data, so there is no id by which the card could find what was
  // stored.
  vi.spyOn(ApiService, 'post').mockResolvedValue(answer(null))
  vi.spyOn(navigate, 'back').mockReturnValue()
  const card = mount(AssetWarrantyInitialMetric, {
    props: { parameters: { relationshipEntityId: 5, relatedItem: { assetWarrantyId: 5, assetId: 7 } } },
    global: { stubs: { ContentForm } },
  })
  await flushPromises()
  await card.get('.command-link.main').trigger('click')
  await flushPromises()
  expect(toasts).toMatchObject([{ type: 'error', text: expect.stringContaining('look at the warranty of the asset') }])
  // The card stays open, as the person has to read the message first. The creation is noted among
  // the actions all the same, because the request itself did not fail.
  expect(navigate.back).not.toHaveBeenCalled()
  expect(useEntities().actions).toMatchObject([{ action: 'create', entityName }])
})
