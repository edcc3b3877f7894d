/*
 * Mounts the avatar with different users and checks when it fetches a photo, when it falls back to
 * initials, and that a new user replaces the old picture.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import Avatar from './Avatar.vue'

it('draws a person by photo, and by initials when there is none', async () => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockReturnValue()
  const fetchDocument = vi.spyOn(ApiService, 'fetchDocument').mockRejectedValueOnce({ status: 404 })
  const draw = async (user: object) => {
    const avatar = mount(Avatar, { props: { user } })
    await flushPromises()
    return avatar
  }
  expect((await draw({ firstName: 'Dana', lastName: 'Reyes', photoDocumentId: 7 })).text()).toBe('DR')
  expect((await draw({ firstName: 'Dana', photoDocumentId: 0 })).text()).toBe('D')
  // Still the one call for document 7: an id of 0 means no photo and asks for nothing.
  expect(fetchDocument).toHaveBeenCalledTimes(1)

  fetchDocument.mockResolvedValue(answer({ file: 'data:image/png;base64,AA==' }))
  const avatar = await draw({ photoDocumentId: 7 })
  expect(avatar.get('img').attributes('src')).toBe('data:image/png;base64,AA==')

  // The same component gets a user without a photo, so an image kept from the previous one would
  // show the wrong person.
  await avatar.setProps({ user: { firstName: 'Theo', lastName: 'Lindqvist' } })
  expect(avatar.find('img').exists()).toBe(false)
  expect(avatar.text()).toBe('TL')
})
