/*
 * Fills in the row and the column of the print dialog, submits it, and checks which warning shows
 * or which place is handed over. The fields are looked up in the document, to which the dialog is
 * attached.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { toasts } from '../../core/messages'
import DialogPrintToSheet from './DialogPrintToSheet.vue'

const INCOMPLETE = 'Please fill in all fields.'
const INVALID = 'Invalid Position provided'
const FAULTY = 'Please resolve all errors before continuing.'

// The sheet has 10 rows and 2 columns, so 11 and 3 lie just outside, while 10 and 2 are the last
// place. A fourth entry is typed as the label template.
it.each<[string, string, string | undefined, string?]>([
  ['', '1', INCOMPLETE],
  ['1', '', INCOMPLETE],
  ['11', '1', INVALID],
  ['1', '3', INVALID],
  ['-1', '1', INVALID],
  ['1.5', '1', INVALID],
  ['10', '2', FAULTY, 'no such template'],
  ['10', '2', undefined],
])('answers row "%s" and column "%s" with: %s', async (row, col, warning, template = '') => {
  setActivePinia(createPinia())
  toasts.length = 0
  const dialog = mount(DialogPrintToSheet, { props: { visible: true }, attachTo: document.body })
  await flushPromises()
  const fields = () => [...document.querySelectorAll<HTMLInputElement>('input[inputmode=decimal]')]
  for (const [index, text] of [row, col].entries()) {
    fields()[index].value = text
    fields()[index].dispatchEvent(new Event('input', { bubbles: true }))
  }
  // An empty template yields no keys at all; otherwise Tab follows the letters and leaves the box.
  for (const key of template && [...template, 'Tab']) {
    document.querySelector('[role=combobox]')?.dispatchEvent(new KeyboardEvent('keydown', { key }))
  }
  await flushPromises()
  document.querySelector<HTMLElement>('button[type=submit]')?.click()
  await flushPromises()

  expect(toasts.map(({ text }) => text)).toEqual(warning ? [warning] : [])
  expect(dialog.emitted('print-to-sheet')).toEqual(warning ? undefined : [[{ labelTemplateId: 1, row: 10, col: 2 }]])
  // After printing, the fields are empty again.
  if (!warning) expect(fields().map(({ value }) => value)).toEqual(['', ''])
})
