/*
 * Checks when the context menu of a Barcode offers to print: only with the right, on a desktop,
 * and without a print button beside it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { useDevice } from '../../core/stores/device'
import { useSecurity } from '../../core/stores/security'
import Barcode from './Barcode.vue'
import { loadBarcodeRenderer } from './drawBarcode'

const rights = [{ name: 'PrintBarcodes', permissionTypeId: 2 }]

it.each([
  [
    'offers both ways to print on a desktop',
    false,
    rights,
    {},
    ['Print to barcode printer', 'Print to sheet', 'Cancel'],
  ],
  ['offers none without the right', false, [], {}, []],
  ['offers none on a phone or tablet', true, rights, {}, []],
  ['offers none beside a print button', false, rights, { showPrintButton: true }, []],
])('%s', async (_, isMobile, permissions, props, offered) => {
  setActivePinia(createPinia())
  useDevice().isMobile = isMobile
  useSecurity().setUserPermissions(permissions)
  // Loaded beforehand, so that the barcode can draw without waiting for it.
  await loadBarcodeRenderer()
  const barcode = mount(Barcode, { props: { value: 'A-100', ...props }, attachTo: document.body })
  // Calls the handler directly. Where nothing is offered, "Cancel" is missing too, so no sheet may
  // open at all.
  barcode.vm.handleContextMenuClicked(new Event('contextmenu'))
  await flushPromises()
  expect([...document.querySelectorAll('.action-sheet button')].map((button) => button.textContent)).toEqual(offered)
})
