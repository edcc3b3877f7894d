/*
 * Checks the photo input from the choice in its action sheet to the document id that it writes.
 * The picture comes from a simulated phone shell, which has to be told what to deliver before a
 * choice is made, and the documents from a mocked ApiService. `choose` opens the sheet, presses a
 * button and waits until the sheet has closed, so that a test can choose several times in a row.
 * Sending goes on after that, which is why the tests wait for the written value.
 */
import { DOMWrapper, flushPromises } from '@vue/test-utils'
import { QDialog } from 'quasar'
import { beforeEach, expect, it, vi } from 'vitest'
import '../../sample-service/phone-shell.js'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import { LostAnswer } from '../core/api/LostAnswer'
import { toasts } from '../core/messages'
import InputPhoto from './InputPhoto.vue'
import { mountInput } from './mountInput.fixture'

const [old, taken] = ['data:image/jpeg;base64,AAAA', 'data:image/jpeg;base64,BBBB']
const MISSING = 'The new photo is missing. Choose it again, or save without it.'

beforeEach(() => {
  // The toasts are shared by the whole module, and the tests compare the full list, so none may be
  // left from the test before.
  toasts.splice(0)
  vi.spyOn(ApiService, 'fetchDocument').mockResolvedValue(answer({ file: old }))
  vi.spyOn(ApiService, 'createDocument').mockResolvedValue(answer({ documentId: 8 }))
})

async function open(modelValue: number | null) {
  const { input, ...form } = mountInput(InputPhoto, { modelValue })
  await flushPromises()
  // The buttons of the sheet are looked for in the whole document, as a dialog is rendered outside
  // the component that opens it.
  const page = new DOMWrapper(document.body)
  const choices = () => page.findAll('.action-sheet button')
  async function choose(label: string) {
    await input.get('button').trigger('click')
    await vi.waitFor(() => expect(choices()).not.toHaveLength(0))
    await choices()
      .find((choice) => choice.text() === label)
      ?.trigger('click')
    const sheet = input.getComponent(QDialog)
    // Counts the closings so far: on a second choice a `hide` may already be there, and the wait
    // must be for the next one.
    const closed = sheet.emitted('hide')?.length ?? 0
    await vi.waitFor(() => expect(sheet.emitted('hide')).toHaveLength(closed + 1))
  }
  const shown = () => input.find('img').attributes('src')
  return { input, choose, shown, ...form }
}

it('sends the picture that was taken, and holds the id of its document', async () => {
  const { input, choose, shown, written } = await open(0)
  // The value 0 counts as no document: nothing is fetched, and the input is ready at once.
  expect(ApiService.fetchDocument).not.toHaveBeenCalled()
  expect(input.emitted('input-ready')).toHaveLength(1)

  window.phoneShell.photographs({ dataUrl: taken })
  await choose('Take Photo')
  await vi.waitFor(() => expect(written).toEqual([8]))
  expect(shown()).toBe(taken)
  const name = expect.stringMatching(/^\d{13}-\d{13}$/)
  expect(ApiService.createDocument).toHaveBeenCalledWith(
    expect.objectContaining({ documentId: 0, providerId: 1, name, path: 'VantrelDocument', file: taken }),
  )
})

it('shows the stored picture again when another could not be sent', async () => {
  const { choose, shown, written } = await open(5)
  // Rejects every attempt, so that sending fails for good; the old picture and the old id must
  // then both remain.
  vi.mocked(ApiService.createDocument).mockRejectedValue(new LostAnswer('Offline.'))
  window.phoneShell.photographs({ dataUrl: taken })
  await choose('Replace Photo from Gallery')

  await vi.waitFor(() => expect(toasts).toMatchObject([{ text: MISSING, reasons: ['Offline.'] }]))
  expect(shown()).toBe(old)
  expect(written).toEqual([])
})

it.each([
  ['cancelled', []],
  ['refused', ['User denied access to camera']],
])('changes nothing when the camera was %s, and takes the next picture', async (failure, messages) => {
  const { choose, written } = await open(5)
  // The first picture fails and the second arrives. That 8 is the only value written shows that
  // the failure wrote nothing and did not block the input. Only the refusal leaves a message.
  window.phoneShell.photographs({ failure })
  await choose('Replace Photo using Camera')
  window.phoneShell.photographs({ dataUrl: taken })
  await choose('Replace Photo using Camera')
  await vi.waitFor(() => expect(written).toEqual([8]))
  expect(toasts.map(({ text }) => text)).toEqual(messages)
})

it('removes the picture from the record only', async () => {
  const { input, choose, written } = await open(5)
  await choose('Delete Photo')
  // An emptied photo is null, not the 0 that another test opens with.
  await vi.waitFor(() => expect(written).toEqual([null]))
  expect(input.find('img').exists()).toBe(false)
})

it('is ready, and can be emptied, also when its picture can not be read', async () => {
  // Keeps the expected error out of the test output and lets the test count it.
  const log = vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(ApiService.fetchDocument).mockRejectedValue(new Error('Gone'))
  const { input, choose, written } = await open(5)
  expect(input.emitted('input-ready')).toHaveLength(1)
  expect(log).toHaveBeenCalledOnce()
  await choose('Delete Photo')
  await vi.waitFor(() => expect(written).toEqual([null]))
})
