/*
 * Checks how the import page reacts to the end of an import. `shallowMount` stubs the children, so
 * each case emits `imported` by hand and then looks at the toast, at the warnings and at the
 * host's `close`.
 */
import { flushPromises, shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { cardHostKey } from '../../core/contexts'
import { toasts } from '../../core/messages'
import FuelImport from './FuelImport.vue'
import ImportWarnings from './refused/ImportWarnings.vue'
import ImportNow from './run/ImportNow.vue'

beforeEach(() => {
  setActivePinia(createPinia())
  // The array is shared by the whole module, so it is emptied in place; a toast left from an
  // earlier case would break the exact match.
  toasts.length = 0
})

it.each([
  ['Retry', 'warning', true, false],
  ['Complete with Warning', 'warning', true, false],
  ['Complete with Errors', 'error', true, false],
  ['Error', 'error', true, false],
  ['Cancel', 'warning', false, false],
  ['New', 'error', false, false],
  ['Complete', 'success', false, true],
])('tells that an import has ended as "%s" with a message of the kind %s', async (actionName, type, warns, closes) => {
  const close = vi.fn()
  const page = shallowMount(FuelImport, { global: { provide: { [cardHostKey]: { close } } } })
  page.getComponent(ImportNow).vm.$emit('imported', { importAction: { actionName }, resultMessage: 'Because.' })
  await flushPromises()
  expect(toasts).toMatchObject([{ text: `${actionName} Because.`, type }])
  expect(page.findComponent(ImportWarnings).exists()).toBe(warns)
  // `Number(false)` is 0 and `Number(true)` is 1, the expected count of calls.
  expect(close).toHaveBeenCalledTimes(Number(closes))
})
