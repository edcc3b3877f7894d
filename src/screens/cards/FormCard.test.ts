/*
 * Checks that FormCard saves and goes back once however often Save is pressed, and that it doesn't
 * navigate after it has been unmounted. The save stays pending until a test calls finish, which
 * lets the tests act while it is under way.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { navigate } from '../../core/navigation'
import FormCard from './FormCard.vue'

let finish = () => {}
/**
 * Each call puts the resolver of its own promise into finish, so finish settles the latest save.
 */
const save = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))

function open() {
  const card = mount(FormCard, { props: { title: 'Part', item: { quantity: 1 }, failed: false, isValid: true, save } })
  const press = async () => {
    await card.get('.foot-bar button').trigger('click')
    await flushPromises()
  }
  return { card, press }
}

beforeEach(() => {
  setActivePinia(createPinia())
  save.mockClear()
  vi.spyOn(navigate, 'back').mockClear().mockReturnValue()
})

it('stores once and goes back once, also when Save is pressed again on the way back', async () => {
  const { press } = open()
  await press()
  // Pressed while the first save is pending; the third press comes after it has been stored.
  await press()
  finish()
  await flushPromises()
  await press()
  expect(save).toHaveBeenCalledTimes(1)
  expect(navigate.back).toHaveBeenCalledTimes(1)
})

it('leads nowhere once the person has gone elsewhere', async () => {
  const { card, press } = open()
  await press()
  card.unmount()
  finish()
  await flushPromises()
  expect(navigate.back).not.toHaveBeenCalled()
})
