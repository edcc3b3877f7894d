/*
 * Runs `openBlob` through its outcomes in a browser: a window that stays, one that prints, and
 * none at all, where the file is downloaded. Window, object addresses and clock are replaced, so
 * the tests decide when events come and time passes. The last test covers `dataUriToBlob` alone.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { messages } from '../messages'
import { dataUriToBlob, openBlob } from './blobs'

const blob = new Blob(['text'])

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:file')
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {})
})

function openedWindow() {
  // A real `EventTarget`, so that the listeners which `openBlob` adds answer to the events
  // dispatched below.
  const opened = Object.assign(new EventTarget(), { print: vi.fn(), close: vi.fn() })
  vi.stubGlobal('open', vi.fn().mockReturnValue(opened))
  return opened
}

it('keeps a file open for five minutes unless told otherwise', async () => {
  openedWindow()
  expect(await openBlob(blob, 'invoice')).toBe(true)
  // The default is 300 seconds: at 299 the address must still work, at 301 it must be gone.
  await vi.advanceTimersByTimeAsync(299_000)
  expect(window.open).toHaveBeenCalledWith('blob:file', 'invoice', expect.stringContaining('toolbar=no'))
  expect(URL.revokeObjectURL).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2_000)
  expect(URL.revokeObjectURL).toHaveBeenCalledWith('blob:file')
})

it('prints a file once it shows, and closes the window after printing', async () => {
  const opened = openedWindow()
  await openBlob(blob, 'label', { print: true })
  // Printing waits for `load`; before that the window has nothing to print yet.
  expect(opened.print).not.toHaveBeenCalled()
  opened.dispatchEvent(new Event('load'))
  expect(opened.print).toHaveBeenCalledOnce()
  opened.dispatchEvent(new Event('afterprint'))
  expect(opened.close).toHaveBeenCalledOnce()
})

it('saves the file when the browser refuses the window, and says so', async () => {
  const tell = vi.spyOn(messages, 'showMessage').mockImplementation(() => {})
  const saved = vi.fn()
  // Needs a `function`, since `this` is the link whose `download` holds the file name.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved(this.download)
  })
  vi.stubGlobal('open', vi.fn().mockReturnValue(null))
  // Resolves although the clock stands still: the download sets a timer to revoke its address, but
  // doesn't wait for it.
  expect(await openBlob(blob, 'invoice.pdf')).toBe(false)
  expect(saved).toHaveBeenCalledWith('invoice.pdf')
  expect(tell).toHaveBeenCalledWith(expect.stringContaining('invoice.pdf'))
})

it('reads a data address', async () => {
  const read = dataUriToBlob('data:image/png;base64,AP8=')
  expect(read.type).toBe('image/png')
  // "AP8=" stands for the bytes 0 and 255. The second would come out as two bytes if the text were
  // encoded as UTF-8.
  expect([...new Uint8Array(await read.arrayBuffer())]).toEqual([0, 255])
})
