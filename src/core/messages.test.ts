/*
 * Checks what people get to read after failures and successes, and how questions are queued and
 * answered. The tests call the messages as screens do and then look at the shared lists of toasts
 * and questions, which the screen would draw. Much depends on order: a new toast may close or
 * replace older ones, and leaving a screen closes those warnings and errors that were there when
 * the leaving began.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { LostAnswer } from './api/LostAnswer'
import { constants } from './constants'
import {
  answerQuestion,
  beginLeaving,
  clearMessages,
  closeOutcomes,
  endLeaving,
  messages,
  NamedFailure,
  questions,
  showLasting,
  showReport,
  toasts,
} from './messages'

const { UNEXPECTED_ERROR } = constants.Strings.Messages.System
const HEADING = 'Your request could not be completed for the following reasons:'

// Both lists belong to the module and are emptied in place; ids go on counting from test to test.
beforeEach(() => {
  toasts.length = 0
  questions.length = 0
})

// Status 400 makes a warning, everything else here an error. A body that starts with "<", even
// after a line break, counts as a page and is not shown; nor are the words of a TypeError, which
// go to the console instead.
it.each([
  ['nothing', undefined, ['error', UNEXPECTED_ERROR]],
  ['a text', 'No such asset', ['error', 'No such asset']],
  ['an error', new Error('Network Error'), ['error', 'Network Error']],
  ['a fault of the client', new TypeError('Cannot read properties of null'), ['error', UNEXPECTED_ERROR]],
  ['a text as body', { status: 500, data: 'Out of order' }, ['error', 'Out of order']],
  ['a page as body', { status: 502, data: '<h1>Bad Gateway</h1>' }, ['error', UNEXPECTED_ERROR]],
  [
    'a worded failure',
    { status: 500, data: { friendlyMessage: 'Try later', developerMessage: 'NullReference' } },
    ['error', 'Try later'],
  ],
  ['a body without words', { status: 502, data: {} }, ['error', UNEXPECTED_ERROR]],
  ['a refusal in words', { status: 400, data: { friendlyMessage: 'Closed already' } }, ['warning', 'Closed already']],
  ['a refusal by a server on the way', { status: 400, data: '\n<html>Bad Request' }, ['warning', UNEXPECTED_ERROR]],
  ['a refusal without body', { status: 400, data: '' }, ['warning', UNEXPECTED_ERROR]],
])('words %s', (_case, error, [type, text]) => {
  vi.spyOn(console, 'error').mockReturnValue()
  messages.showErrorMessage(error)
  expect(toasts).toMatchObject([{ type, text, reasons: [] }])
})

// Several texts for one field become one reason, joined by a bare comma. The callback is not
// handed on for a body of status 400.
it('lists what is wrong with each field in one warning, and does not call back', () => {
  const callback = vi.fn()
  messages.showErrorMessage({ status: 400, data: { name: ['Required'], code: ['Too long', 'Taken'] } }, callback)

  expect(toasts).toMatchObject([{ type: 'warning', text: HEADING, reasons: ['Required', 'Too long,Taken'] }])
  expect(callback).not.toHaveBeenCalled()
})

// The outermost name becomes the text. Each name further in is put before the reasons it wraps, so
// "Closed" turns into "It has no storeroom yet: Closed".
it('says the innermost reason of a named failure', () => {
  const refused = { status: 400, data: { partStoreId: ['Closed'] } }
  messages.showErrorMessage(new NamedFailure('New order:', new NamedFailure('It has no storeroom yet:', refused)))
  expect(toasts).toMatchObject([{ text: 'New order:', reasons: ['It has no storeroom yet: Closed'] }])
})

// Whether a toast stays depends on the innermost cause, so the name around the lost answer makes
// no difference.
it('keeps in sight what may have been done all the same', () => {
  messages.showErrorMessage(new NamedFailure('New order:', new LostAnswer('Offline.')))
  messages.showErrorMessage(new Error('Offline.'))
  expect(toasts).toMatchObject([{ stays: true }, { stays: false }])
})

it('puts whatever a caller lists below the text', () => {
  messages.showWarningMessage('Please keep:', undefined, ['Pump', 'Hose'])
  expect(toasts).toMatchObject([{ type: 'warning', text: 'Please keep:', reasons: ['Pump', 'Hose'] }])
})

// The number is the record's position in the list. The null at position 2 ends the loop with a
// note in the console, so "d" never shows, while the texts before it are already out.
it('shows the messages of a list of records one by one, up to the first entry that holds none', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  messages.handleValidationWarnings([['a', 'b'], ['c'], null, ['d']])

  expect(toasts.map(({ text }) => text)).toEqual(['0: a', '0: b', '1: c'])
  expect(console.error).toHaveBeenCalled()
})

it('asks one question after the other and hands each its own answer', async () => {
  const first = messages.showConfirm('Delete it?', 'Asset', undefined, { confirmButtonText: 'Delete' })
  const second = messages.showConfirm('Really?')
  expect(questions[0]).toMatchObject({ title: 'Asset', confirm: 'Delete', cancel: 'Cancel' })

  // Each answer goes to the question at the front and removes it, so the second call reaches the
  // second question.
  answerQuestion(true)
  answerQuestion(false)
  expect([await first, await second]).toEqual([true, false])
})

// The success closes the warning before it, but not the one after. endLeaving(false) closes
// nothing, as the person has stayed.
it('takes a warning back once it holds no more, and leaves it behind with its screen', () => {
  messages.showWarningMessage('Please resolve all errors')
  messages.showSuccessMessage('Saved')
  messages.showWarningMessage('No stock left')
  endLeaving(false)
  expect(toasts.map(({ text }) => text)).toEqual(['Saved', 'No stock left'])

  // This marks the newest toast so far. "No stock left" is not newer and goes; the error said
  // afterwards belongs to the next screen, and a success outlasts the change anyway.
  beginLeaving()
  messages.showErrorMessage('This card is not allowed')
  endLeaving(true)
  expect(toasts.map(({ text }) => text)).toEqual(['Saved', 'This card is not allowed'])
})

it('leaves what is said of something done to be read, until the person does something else', () => {
  showReport('The reading was marked suspect')
  messages.showSuccessMessage('Saved')
  // Without beginLeaving, all toasts so far count as the old screen's; the report stays only
  // because it is marked as one.
  endLeaving(true)
  expect(toasts.map(({ text }) => text)).toEqual(['The reading was marked suspect', 'Saved'])
  closeOutcomes()
  expect(toasts).toEqual([])
})

it('says the same thing once, anew each time', () => {
  messages.showErrorMessage('No connection')
  messages.showSuccessMessage('Saved')
  messages.showErrorMessage('No connection')
  expect(toasts.map(({ text }) => text)).toEqual(['Saved', 'No connection'])
})

// The named failure contains the plain one's words and replaces it. When the plain one returns, it
// adds nothing new, so the fuller toast is kept under a new id.
it('says one reason once, beside what has failed for it', () => {
  const plain = new Error('No connection')
  for (const failure of [plain, new NamedFailure('Sites:', plain), plain]) {
    messages.showErrorMessage(failure)
    expect(toasts).toHaveLength(1)
  }
  expect(toasts).toMatchObject([{ text: 'Sites:', reasons: ['No connection'] }])
})

// The second list lies within the first, yet replaces it: fewer reasons mean that the name has
// been mended.
it('lists only what is still wrong after a second try', () => {
  messages.handleValidationWarnings({ name: ['Required'], code: ['Taken'] })
  messages.handleValidationWarnings({ code: ['Taken'] })
  expect(toasts).toMatchObject([{ text: HEADING, reasons: ['Taken'] }])
})

// Both calls share one toast with two holders. A held toast is no outcome, so the success leaves
// it, and it closes when the count reaches 0.
it('says for as long as somebody waits that an answer is late, whatever else has worked', () => {
  const takeBack = [showLasting('No answer yet'), showLasting('No answer yet')]
  messages.showSuccessMessage('Saved')
  takeBack[0]()
  expect(toasts.map(({ text }) => text)).toEqual(['No answer yet', 'Saved'])
  takeBack[1]()
  expect(toasts.map(({ text }) => text)).toEqual(['Saved'])
})

it('shows an alert that waits only while it holds, and to nobody but the person it was for', async () => {
  expect(await messages.showAlert('The dealer pays', '', Promise.resolve(true))).toBe(true)
  expect(await messages.showAlert('Something else was chosen', '', Promise.resolve(false))).toBe(false)
  // showAlert notes the count of clearings before it waits. clearMessages raises that count
  // meanwhile, so the alert is dropped although its promise holds.
  const waiting = messages.showAlert('For the one before', '', Promise.resolve(true))
  clearMessages()
  expect(await waiting).toBe(false)
  expect(questions).toEqual([])
})
