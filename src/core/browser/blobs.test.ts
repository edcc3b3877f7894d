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
  const opened = Object.assign(new EventTarget(), { print: vi.fn(), close: vi.fn() })
  vi.stubGlobal('open', vi.fn().mockReturnValue(opened))
  return opened
}

it('keeps a file open for five minutes unless told otherwise', async () => {
  openedWindow()
  openBlob(blob, 'invoice')
  await vi.advanceTimersByTimeAsync(299_000)
  expect(window.open).toHaveBeenCalledWith('blob:file', 'invoice', expect.stringContaining('toolbar=no'))
  expect(URL.revokeObjectURL).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2_000)
  expect(URL.revokeObjectURL).toHaveBeenCalledWith('blob:file')
})

it('prints a file once it shows, and closes the window after printing', async () => {
  const opened = openedWindow()
  openBlob(blob, 'label', { print: true })
  await vi.advanceTimersByTimeAsync(1)
  expect(opened.print).not.toHaveBeenCalled()
  opened.dispatchEvent(new Event('load'))
  expect(opened.print).toHaveBeenCalledOnce()
  opened.dispatchEvent(new Event('afterprint'))
  expect(opened.close).toHaveBeenCalledOnce()
})

it('says so when the browser blocks the window', async () => {
  const warn = vi.spyOn(messages, 'showWarningMessage').mockImplementation(() => {})
  vi.stubGlobal('open', vi.fn().mockReturnValue(null))
  openBlob(blob, 'invoice')
  await vi.advanceTimersByTimeAsync(1)
  expect(warn).toHaveBeenCalledWith(expect.stringContaining('popups blocked'))
})

it('reads a data address', async () => {
  const read = dataUriToBlob('data:image/png;base64,AP8=')
  expect(read.type).toBe('image/png')
  expect([...new Uint8Array(await read.arrayBuffer())]).toEqual([0, 255])
})
