/*
 * Checks the help page: which sections and links it shows, and what becomes of a request for the
 * API documentation. The address comes from a post to the service and is then handed to
 * openWindow, which is mocked, so no window opens. Failures are read from the shared list of
 * toasts, where pop takes each message away before the next is expected.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { toasts } from '../../core/messages'
import { openWindow } from '../../core/phone/windows'
import { deployment } from '../../core/deployment'
import { useSecurity } from '../../core/stores/security'
import HelpInformation from './HelpInformation.vue'

vi.mock('../../core/phone/windows')

beforeEach(() => {
  // Null is also what a browser gives for a blocked popup, so even a good address ends in a
  // message here.
  vi.mocked(openWindow).mockReset().mockReturnValue(null)
  setActivePinia(createPinia())
})

it('offers the API documentation to those who may see it, and says when it can’t be opened', async () => {
  const page = mount(HelpInformation)
  expect(page.findAll('h3')).toHaveLength(6)
  useSecurity().setUserPermissions([{ name: 'VantrelWebApiDocumentation', permissionTypeId: 2 }])
  await flushPromises()
  expect(page.findAll('h3')[3].text()).toBe('API Documentation:')

  // An answer without a url must end in an error, with no attempt to open a window.
  const post = vi.spyOn(ApiService, 'post').mockResolvedValue(answer({}))
  const button = page.findAll('button').find((button) => button.text().includes('API'))
  await button?.trigger('click')
  await flushPromises()
  expect(openWindow).not.toHaveBeenCalled()
  expect(toasts.pop()?.text).toContain('An unexpected error has occurred.')

  post.mockResolvedValue(answer({ url: 'https://docs.example/1' }))
  // Two clicks in the same moment must lead to one window.
  await Promise.all([button?.trigger('click'), button?.trigger('click')])
  await flushPromises()
  expect(openWindow).toHaveBeenCalledExactlyOnceWith('https://docs.example/1', '_system')
  expect(toasts.pop()?.text).toContain('popups blocked')
})

it('leaves out the pages elsewhere that have no address', () => {
  // The getter is replaced before the mount, so that the page sees the changed address when it is
  // first drawn.
  vi.spyOn(deployment, 'youtubeUrl', 'get').mockReturnValue('')
  const links = mount(HelpInformation).findAll('.external-item')
  expect(links.map((link) => link.attributes('title'))).toEqual(['Twitter', 'LinkedIn', 'Facebook'])
})
