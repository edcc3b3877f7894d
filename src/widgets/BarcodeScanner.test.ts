/*
 * Runs BarcodeScanner against a simulated phone shell, whose side-effect import provides
 * `window.phoneShell`. A test first tells the shell what the next scan yields, then mounts the
 * scanner, which starts scanning by itself, and waits for the events it emits.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import '../../sample-service/phone-shell.js'
import { toasts } from '../core/messages'
import BarcodeScanner from './BarcodeScanner.vue'

declare global {
  interface Window {
    phoneShell: {
      scans: (result: { text?: string; format?: number; failure?: string }) => void
      photographs: (result: { dataUrl?: string; failure?: string }) => void
      visitPopup: () => void
    }
  }
}

const CODE_39 = 3
const EAN_13 = 9

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.splice(0)
})

// The whole of `emitted()` is compared, so exactly one event may come. A person who leaves gets
// `cancel` without a message; a wrong kind or a refused camera gives `failed` and one toast.
it.each([
  ['a code', undefined, { text: 'A-100', format: CODE_39 }, { decodetype: [['CODE_39']], decode: [['A-100']] }, 0],
  ['one of two kinds', 'upca', { text: '0123', format: EAN_13 }, { decodetype: [['EAN_13']], decode: [['0123']] }, 0],
  ['another kind', 'upca', { text: 'A-100', format: CODE_39 }, { failed: [[]] }, 1],
  ['that the person left', 'qrcode', { failure: 'cancelled' }, { cancel: [[]] }, 0],
  ['a refused camera', 'qrcode', { failure: 'refused' }, { failed: [[]] }, 1],
])('reports %s', async (_, barcodeType, result, events, messages) => {
  window.phoneShell.scans(result)
  const scanner = mount(BarcodeScanner, { props: { barcodeType } })

  await vi.waitFor(() => expect(scanner.emitted()).toEqual(events))
  expect(toasts).toHaveLength(messages)
})

// `upca` gets the same hint as no type at all, so the phone may return other kinds: the test above
// has the scanner refuse a CODE_39 for it.
it.each([
  ['upce', 15],
  ['aztec', 1],
  ['upca', 17],
  [undefined, 17],
])('has the phone look for %s', async (barcodeType, hint) => {
  // Not before the phone shell is there.
  const { CapacitorBarcodeScanner } = await import('@capacitor/barcode-scanner')
  const scanBarcode = vi.spyOn(CapacitorBarcodeScanner, 'scanBarcode')
  window.phoneShell.scans({ text: '1' })
  mount(BarcodeScanner, { props: { barcodeType } })

  await vi.waitFor(() => expect(scanBarcode).toHaveBeenCalledWith(expect.objectContaining({ hint })))
})
