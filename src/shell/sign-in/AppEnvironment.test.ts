/*
 * Checks how the component that switches the service treats the address typed into it. Each test
 * starts from the same stored pair of addresses, submits a new one through enter, and then reads
 * the outcome from the stores, localStorage and the component. An accepted address replaces all
 * that belonged to the old service; a refused one leaves a question and the open form.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { AuthHttpClient } from '../../core/auth/AuthHttpClient'
import { questions } from '../../core/messages'
import { useApp } from '../../core/stores/app'
import { useAuth } from '../../core/stores/auth'
import { useCache } from '../../core/stores/cache'
import AppEnvironment from './AppEnvironment.vue'

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  useApp().setApiUrl('https://vantrel.example/api')
  useAuth().setAuthUrl('https://authentication.vantrel.example')
})

async function enter(address: string) {
  const switcher = mount(AppEnvironment)
  await switcher.get('button').trigger('click')
  // The input comes some time after the click, so it is waited for.
  await vi.waitUntil(() => switcher.find('input').exists())
  await switcher.get('input').setValue(address)
  await switcher.get('form').trigger('submit')
  await flushPromises()
  return switcher
}

it('leaves the old service behind before it turns to the new one', async () => {
  const revokedAt: string[] = []
  vi.spyOn(console, 'error').mockReturnValue()
  // Signing out fails on purpose, as the switch has to go through all the same. The address in
  // force is noted before the throw, which proves the order.
  vi.spyOn(useAuth(), 'performLogoutRequests').mockImplementation(async () => {
    revokedAt.push(AuthHttpClient.getBaseUrl())
    throw new Error('Away')
  })
  useCache().cards = [{ name: 'assets-list', title: 'Assets' }]
  for (const key of ['entities', 'fieldTypes', 'currentuser']) localStorage.setItem(key, '[]')

  const switcher = await enter('https://stage.vantrel.example/api/?from=mail#/mobile/cards/assets-list')
  expect(revokedAt).toEqual(['https://authentication.vantrel.example'])
  expect(useApp().apiUrl).toBe('https://stage.vantrel.example/api')
  expect(AuthHttpClient.getBaseUrl()).toBe('https://authstage.vantrel.example')
  expect(useCache().cards).toEqual([])
  expect(Object.keys(localStorage).sort()).toEqual(['ApiBaseUrl', 'AuthBaseUrl'])
  expect(switcher.emitted('updated')).toHaveLength(1)
  expect(switcher.text()).toBe('Environment: stage.vantrel.example')
})

it.each([
  'https://elsewhere.example',
  'https://elsewhere.example/#vantrel',
  'stage.vantrel.example',
  'Environment: https://vantrel.example',
])('refuses %s and changes nothing', async (address) => {
  const switcher = await enter(address)
  // Taking the question off the shared list leaves the next case only its own.
  expect(questions.pop()).toMatchObject({ title: 'Change Environment', message: `It appears ${address} is invalid.` })
  expect(useApp().apiUrl).toBe('https://vantrel.example/api')
  expect(switcher.find('input').exists()).toBe(true)
})
