/*
 * Mounts the page for a new message with mocked service calls and checks what it sends and what it
 * tells people. A send takes two steps that depend on each other: the message is created first,
 * and the recipient entry then carries the key from that answer. The tests read the recorded
 * creations and the toasts, both after pending promises have settled. Each test starts with a
 * fresh store, no toasts and person 3 signed in.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { toasts } from '../../core/messages'
import { useSecurity } from '../../core/stores/security'
import { useUser } from '../../core/stores/user'
import CreateNewMessage from './CreateNewMessage.vue'

const hello = { title: 'Hello', message: 'Your truck is ready.' }
const choosesRecipient = { name: 'PersonObjects-Read', permissionTypeId: 1 }

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  useUser().data = { personId: 3 }
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ personId: 9, lastName: 'Reyes', firstName: 'Dana' }))
  // Counts up before answering, so the first creation in a test gets 101, which the recipient
  // entry must then carry. Both kinds of creation draw on the same counter.
  let key = 100
  vi.spyOn(ApiService, 'createItem').mockImplementation(async () => answer({ notificationMessageId: ++key }))
})

async function open(parameters: object) {
  useSecurity().setUserPermissions([choosesRecipient])
  const page = mount(CreateNewMessage, { props: { view: {}, parameters } })
  await flushPromises()
  const press = () => page.get('.foot-bar button').trigger('click')
  return { page, press, send: () => press().then(flushPromises) }
}

/**
 * Leaves out the first argument of each call, so that the tests compare only the resource and the
 * item.
 */
const sent = () => vi.mocked(ApiService.createItem).mock.calls.map(([, resource, item]) => [resource, item])
const said = () => toasts.map(({ text }) => text)

it('sends one message to the given person, whose text then stays as it was sent', async () => {
  const { page, press, send } = await open({ contentId: 9, ...hello })
  // This press is not awaited, so the next one comes while the first send is still under way. One
  // message and one recipient entry must come of the two.
  void press()
  await send()
  expect(sent()).toEqual([
    ['notificationmessages', { notificationMessageId: 0, ...hello, sent: expect.any(Date), sentFromPersonId: 3 }],
    ['notificationrecipients', { notificationRecipientId: 0, notificationMessageId: 101, personId: 9 }],
  ])
  expect(said()).toEqual(['Message sent successfully.'])
  expect(page.findAll(':is(input, textarea):not([readonly])')).toEqual([])

  // Another press after the success adds nothing: the count stays at two calls.
  await send()
  expect(sent()).toHaveLength(2)
})

// Parameters come from outside and may have any form: a key with more behind the number, a list
// for a title, or an object whose toString is no function, so that turning it into text would
// throw.
it.each([
  ['a recipient that is no key', { ...hello, contentId: '9/delete' }],
  ['texts that are none', { contentId: 9, title: ['Hello'], message: { toString: 1 } }],
  ['no parameters', {}],
])('sends nothing with %s', async (_case, parameters) => {
  const { send } = await open(parameters)
  await send()
  expect(said()).toEqual(['Please fix all issues before sending.'])
  expect(sent()).toEqual([])
})

it('asks nobody for a text that has no recipient', async () => {
  useSecurity().setUserPermissions([])
  const page = mount(CreateNewMessage, { props: { view: {}, parameters: hello } })
  await flushPromises()
  expect(page.text()).toContain('answer one of their messages')
  expect(page.find('textarea, button').exists()).toBe(false)
})

it('delivers the stored message after a failure, unless its text has changed', async () => {
  const { page, send } = await open({ contentId: 9, ...hello })
  const create = vi.mocked(ApiService.createItem)
  // Queues two answers: the message is stored as 50, then its delivery is refused. Creations after
  // these two use the counting answer from the setup again.
  const failOnDelivery = () => {
    create.mockResolvedValueOnce(answer({ notificationMessageId: 50 })).mockRejectedValueOnce({ data: 'Out of order' })
  }
  failOnDelivery()
  await send()
  expect(said()).toEqual(['Out of order'])
  await send()
  expect(sent().map(([resource]) => resource)).toEqual([
    'notificationmessages',
    'notificationrecipients',
    'notificationrecipients',
  ])
  expect(create.mock.lastCall?.[2]).toMatchObject({ notificationMessageId: 50 })
  page.unmount()

  // Forgets the calls of the first half, while the mocked answers stay in place.
  create.mockClear()
  const another = await open({ contentId: 9, ...hello })
  failOnDelivery()
  await another.send()
  await another.page.get('textarea').setValue('It is not.')
  await another.page.get('textarea').trigger('focusout')
  // The changed text needs a message of its own, so both steps run again: four calls, where the
  // unchanged text above took three.
  await another.send()
  expect(sent().map(([resource]) => resource)).toEqual([
    'notificationmessages',
    'notificationrecipients',
    'notificationmessages',
    'notificationrecipients',
  ])
})
