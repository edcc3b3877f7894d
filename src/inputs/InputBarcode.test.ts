/*
 * Mounts the barcode field and checks what it draws, what it lets a person type and which values
 * reach the record. Most cases go through open, which loads the renderer, mounts the field and
 * adds drawn for reading the code back. The values that the field writes collect in written, in
 * order, so a case can tell a change of the record from a mere change on the screen. The last case
 * mounts the component by itself, since it needs a form context that it can look into afterwards.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import '../../sample-service/phone-shell.js'
import { type FormContext, formKey } from '../core/contexts'
import { loadBarcodeRenderer } from '../widgets/barcode/drawBarcode'
import InputBarcode from './InputBarcode.vue'
import { mountInput } from './mountInput.fixture'

const fieldType = (typeDescription: string) => ({
  fieldTypeId: 1,
  dataTypeId: 1,
  dataType: { dataTypeId: 1, dataTypeName: 'IBarcode', typeDescription },
})

async function open(typeDescription: string, modelValue: unknown, more = {}) {
  // The cases read the drawing straight after open, without another flush, so the renderer has to
  // be there before the field mounts.
  await loadBarcodeRenderer()
  const { input, ...form } = mountInput(InputBarcode, {
    modelValue,
    title: 'Tag',
    fieldType: fieldType(typeDescription),
    ...more,
  })
  // Read out where it isn't written under the bars.
  const drawn = () => input.find('img').attributes('alt') || input.find('.barcode').text()
  // drawn reads the page anew at each call, and only works while an image is there: without one,
  // attributes throws instead of giving an empty text.
  return { input, drawn, ...form }
}

it.each([
  ['Code 39 Barcode', 'VEH 1103', 'veh'],
  ['Code 128 Barcode', 'Veh-1103', undefined],
  ['Data Matrix Barcode', 'Veh-1103', undefined],
  ['Interleaved 2 of 5 Barcode', '1234', 'VEH'],
  ['PDF 417 Barcode', 'Veh-1103', undefined],
  ['QR Code', 'Veh-1103', undefined],
  ['UPC-A Barcode', '123456789012', '1234'],
  ['UPC-E Barcode', '01234565', '0123'],
])('draws a %s, and keeps a text open that is none', async (description, good, bad) => {
  const { input, drawn } = await open(description, good)
  expect(drawn()).toBe(good)
  // Rows without a bad text have nothing more to try.
  if (!bad) return

  await input.get('button').trigger('click')
  await input.get('input').setValue(bad)
  await input.get('input').trigger('keydown', { key: 'Enter' })
  expect(input.find('img').exists()).toBe(false)
  expect(input.get('input').element.value).toBe(bad)
})

it('takes what was typed when it is left, and nothing once it was emptied', async () => {
  const { input, drawn, written } = await open('QR Code', null)
  await input.get('input').setValue('A-100')
  await input.get('input').trigger('focusout')
  expect(drawn()).toBe('A-100')

  // Opened and left without a change, which writes nothing: written ends with two entries, not
  // three.
  await input.get('button').trigger('click')
  await input.get('input').trigger('focusout')
  await input.get('button').trigger('click')
  await input.get('input').setValue('')
  await input.get('input').trigger('focusout')
  expect(written).toEqual(['A-100', null])
  expect(input.find('input').exists()).toBe(true)
})

it('brings the old code back with Escape, also when the record has heard of half another', async () => {
  const { input, drawn, written } = await open('QR Code', 'A-100')
  await input.get('button').trigger('click')
  // Also dispatches `change`, as somebody does who wants to know what has been typed so far.
  await input.get('input').setValue('B-2')
  // B-2 has already reached the record by now, so Escape has to write A-100 again and not just
  // close the input.
  await input.get('input').trigger('keyup', { key: 'Escape' })
  expect(drawn()).toBe('A-100')
  expect(written).toEqual(['B-2', 'A-100'])
})

it('shows what the record holds, and no more than that to readers', async () => {
  const { input, value, drawn } = await open('QR Code', 'A-100', { readonly: true })
  value.value = 'B-200'
  await flushPromises()
  expect(drawn()).toBe('B-200')
  await input.get('button').trigger('click')
  expect(input.find('input').exists()).toBe(false)
})

it('takes the code that was scanned, and nothing from a scan that was left', async () => {
  const { input, drawn, written } = await open('UPC-A Barcode', null)
  const scan = async (result: object) => {
    window.phoneShell.scans(result)
    await input.get('[aria-label="Scan Tag"]').trigger('click')
  }
  await scan({ failure: 'cancelled' })
  await flushPromises()
  // The thirteen digits lose their leading zero, which leaves the twelve of a UPC-A code.
  await scan({ text: '0123456789012', format: 9 })
  // drawn throws until the image is there, and waitFor tries again until it no longer does.
  await vi.waitFor(() => expect(drawn()).toBe('123456789012'))
  expect(written).toEqual(['123456789012'])
})

it('says in the form what is wrong', async () => {
  await loadBarcodeRenderer()
  setActivePinia(createPinia())
  // There is no object of errors to begin with; the field has to supply one, with its message
  // under its own name, tag.
  const form = reactive<FormContext>({ isNew: false, validationErrors: null, unfinished: new Set<string>() })
  mount(InputBarcode, {
    props: { field: 'tag', modelValue: 'A', fieldType: fieldType('UPC-A Barcode') },
    global: { provide: { [formKey as symbol]: form } },
  })
  await flushPromises()
  expect(form.validationErrors).toEqual({ tag: ['UPC-A must be 11 or 12 digits'] })
})
