/*
 * Checks that a CommandLink whose action is still running doesn't swallow the Tab key.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import CommandLink from './CommandLink.vue'

it('lets people go on with the keyboard while they wait', async () => {
  setActivePinia(createPinia())
  const command = mount(CommandLink, { props: { label: 'Receive', action: () => new Promise(() => {}) } })
  await command.trigger('click')
  // It has to be `cancelable`: otherwise `defaultPrevented` would stay false whatever the
  // component does.
  const press = new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true })
  command.element.dispatchEvent(press)
  expect(press.defaultPrevented).toBe(false)
  command.unmount()
})
