/*
 * Mounts the page of a single received message and checks what it shows, when it marks the message
 * as read, and where its button leads. The page gets its parameters as encoded text, fetches the
 * delivery by its id and reports the reading through an update. Three fixed deliveries stand for
 * the cases: one to the signed-in person 3 from a colleague, one about a record, and one to
 * somebody else. Navigation and service calls are mocked, so the tests look at the calls
 * themselves and at the toasts.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { toasts } from '../../core/messages'
import { navigate } from '../../core/navigation'
import { useNotifications } from '../../core/stores/notifications'
import { useSecurity } from '../../core/stores/security'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import NotificationRecipientDetail from './NotificationRecipientDetail.vue'

const sent = new Date('2024-03-05T14:07:00Z')
const fromMaya = { title: 'Yard closed', message: 'Park elsewhere.', sent, sentFromPersonId: 4 }
const maya = { firstName: 'Maya', lastName: 'Okafor' }
const aboutRecord = { title: 'Work order created', message: 'Number 31', sent, entityId: 7, referenceId: 31 }

/**
 * Only the first is unread and addressed to person 3. The second already has a received date and
 * names a record instead of a sender; the third belongs to person 9 and lacks the sender's name.
 */
const deliveries: Record<string, DataRecord> = {
  1: { notificationRecipientId: 1, personId: 3, notificationMessage: { ...fromMaya, sentFromPerson: maya } },
  2: { notificationRecipientId: 2, received: sent, notificationMessage: aboutRecord },
  3: { notificationRecipientId: 3, personId: 9, notificationMessage: fromMaya },
}

beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  toasts.length = 0
  vi.spyOn(navigate, 'to').mockResolvedValue()
  vi.spyOn(navigate, 'replace').mockReturnValue()
  // Each fetch gets its own copy, so a page that writes into its delivery can't change what later
  // tests read.
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, _resource, id) =>
    answer(structuredClone(deliveries[id])),
  )
  vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer({}))
  useUser().data = { personId: 3 }
  useSecurity().setUserPermissions([{ name: 'create-new-message', permissionTypeId: 3 }])
})

async function open(parameters: object) {
  // The parameters travel as JSON in Base64, the form in which the page takes them from its
  // address.
  const page = mount(NotificationRecipientDetail, { props: { cardDetail: btoa(JSON.stringify(parameters)) } })
  await flushPromises()
  const fields = () =>
    page
      .findAll('.input-frame')
      .map((field) => `${field.get('label').text()}: ${field.get<HTMLTextAreaElement>('textarea').element.value}`)
  return { page, fields }
}

it('shows a message from a person as read from now on, and answers it', async () => {
  // Only the date is faked. Timers stay real, because flushPromises waits on them and would hang
  // otherwise. The expected times are six hours behind UTC: 14:07 is shown as 8:07 AM, and the
  // faked 15:30 as 9:30 AM.
  vi.useFakeTimers({ now: new Date('2024-03-05T15:30:00Z'), toFake: ['Date'] })
  // Puts the delivery on the unread list, so that its removal shows below.
  useNotifications().notificationRecipients = [{ notificationRecipientId: 1, notificationMessageId: 1, personId: 3 }]
  const { page, fields } = await open({ contentId: 1 })
  expect(fields()).toEqual([
    'From: Maya Okafor',
    'Title: Yard closed',
    'Message: Park elsewhere.',
    'Sent: 3/5/2024 8:07 AM',
    'Received: 3/5/2024 9:30 AM',
  ])
  expect(useNotifications().notificationRecipients).toEqual([])
  vi.useRealTimers()

  await page.get('button').trigger('click')
  expect(navigate.to).toHaveBeenCalledWith('create-new-message', { contentId: 4 })
})

it('leaves a colleague’s message unread, follows its address to one about a record, and opens that record', async () => {
  const { page, fields } = await open({ contentId: 3 })
  expect(fields()[0]).toBe('From: sender unavailable')

  // Only the property changes and the page stays mounted, so it has to fetch again by itself. This
  // delivery has been received already, hence no update here either.
  await page.setProps({ cardDetail: btoa('{"contentId":2}') })
  await flushPromises()
  expect(fields()[0]).toBe('Title: Work order created')
  expect(ApiService.updateItem).not.toHaveBeenCalled()

  // An empty answer means that the service knows no such kind of record.
  const fetchEntity = vi.spyOn(ApiService, 'fetchEntity').mockResolvedValueOnce(answer([]))
  await page.get('button').trigger('click')
  await flushPromises()
  expect(toasts.map(({ text }) => text)).toEqual(['The record of this message is not available.'])
  expect(fetchEntity).toHaveBeenCalledWith({ entityId: 7 })
})

it('says when a message could not be read or marked, and goes on', async () => {
  // Both refusals hold for one call only. The first fetch fails, the button tries again and gets
  // the message, then marking it fails; the text must be shown all the same.
  vi.mocked(ApiService.fetchItem).mockRejectedValueOnce({ message: 'Out of order' })
  vi.mocked(ApiService.updateItem).mockRejectedValueOnce({ message: 'Not stored' })
  const { page, fields } = await open({ contentId: 1 })
  await page.get('button').trigger('click')
  await flushPromises()
  expect(toasts.map(({ text }) => text)).toEqual(['Out of order', 'Not stored'])
  expect(fields()[1]).toBe('Title: Yard closed')
})

// No key, an empty one, and one that is a path rather than a number: none of them may reach the
// service.
it.each([[{}], [{ contentId: null, templateId: null }], [{ contentId: '../1' }]])(
  'leads from %j to a new message, in place of this page',
  async (parameters) => {
    await open(parameters)
    expect(navigate.replace).toHaveBeenCalledExactlyOnceWith('create-new-message')
    expect(ApiService.fetchItem).not.toHaveBeenCalled()
  },
)
