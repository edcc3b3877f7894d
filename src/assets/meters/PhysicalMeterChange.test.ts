/*
 * Checks that the window for replacing a meter's device sends its request once, and that Save
 * works again after a refusal but not after a lost answer. Both tests spy on
 * ApiService.changePhysicalMeter, mount the window through open(), fill in the second input and
 * press Save. They then compare the calls of the spy with the emitted events and the actions in
 * the entities store.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import { toasts } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import PhysicalMeterChange from './PhysicalMeterChange.vue'

const meter = { meterName: 'Odometer', meterMethodId: 1 }
const meterAssociation = { meterAssociationId: 4, assetId: 7, meterId: 1, meter }

beforeEach(() => {
  setActivePinia(createPinia())
  // The list of toasts outlives a test and a new Pinia does not empty it; leftovers would break
  // the exact comparison with 'Too low'.
  toasts.length = 0
})

async function open() {
  const change = mount(PhysicalMeterChange, { props: { asset: { assetId: 7 }, meterAssociation } })
  await vi.waitFor(() => expect(change.findAll('input')).toHaveLength(3))
  await flushPromises()
  const save = async () => {
    await change
      .findAll('button')
      .find((button) => button.text() === 'Save')
      ?.trigger('click')
    await flushPromises()
  }
  return { change, save }
}

it('replaces a device once, also when Save is pressed again while the window closes', async () => {
  // The promise runs its executor at once, so finish is the real resolver before Save is pressed.
  // The second press falls while the request is open, the third after its answer.
  let finish = () => {}
  const replace = vi
    .spyOn(ApiService, 'changePhysicalMeter')
    .mockReturnValue(new Promise((resolve) => (finish = () => resolve(answer({})))))
  const { change, save } = await open()
  await change.findAll('input')[1].setValue('900')
  await save()
  await save()
  finish()
  await flushPromises()
  await save()
  expect(replace).toHaveBeenCalledExactlyOnceWith({
    meterAssociationId: 4,
    finalMeterReading: 900,
    newMeterReading: null,
    changedDateTime: null,
    description: null,
  })
  expect(change.emitted('updated')).toEqual([[meterAssociation]])
  expect(useEntities().actions).toMatchObject([{ action: 'update', itemId: 4 }])
})

it('stays with what was entered when the service refuses it, and tries no more once an answer got lost', async () => {
  // Clears earlier calls, as a spy still in place from the test before would add its call to the
  // two counted below.
  const replace = vi.spyOn(ApiService, 'changePhysicalMeter').mockClear().mockRejectedValueOnce(new Error('Too low'))
  const { change, save } = await open()
  await change.findAll('input')[1].setValue('9')
  await save()
  expect(toasts.map(({ text }) => text)).toEqual(['Too low'])
  expect(change.findAll('input')[1].element.value).toBe('9')

  replace.mockRejectedValue(new LostAnswer('Offline.'))
  await save()
  await save()
  expect(replace).toHaveBeenCalledTimes(2)
  expect(change.emitted('updated')).toBeUndefined()
  // What shows its readings reads them anew.
  expect(useEntities().actions).toMatchObject([{ action: 'update', itemId: 4 }])
})
