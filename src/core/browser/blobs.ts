import { messages } from '../messages'
import { openInViewer } from '../phone/fileViewer'
import { isPhoneShell } from '../phone/shell'

/**
 * Shows a file in a window of its own for as many seconds, or prints it and closes the window. Where no window can show
 * it, people get the file itself. Resolves to whether there is a window.
 */
export async function openBlob(blob: Blob, fileName: string, { stayOpenFor = 300, print = false } = {}) {
  if (isPhoneShell()) {
    await openInViewer(blob, fileName)
    return false
  }
  const address = URL.createObjectURL(blob)
  const size = `height=${screen.height * 0.75},width=${screen.height * 0.58}`
  // The same file anew replaces what shows of it, but never what is still being printed.
  const name = print ? '_blank' : fileName
  const opened = window.open(address, name, `${size},location=no,menubar=no,titlebar=yes,toolbar=no`)
  if (!opened) {
    // Browsers refuse a window that comes long after the press.
    URL.revokeObjectURL(address)
    await downloadBlob(blob, fileName)
    messages.showMessage(`Your browser has not opened a window for ${fileName}. You find it among your downloads.`)
  } else if (print) {
    opened.addEventListener('load', () => opened.print())
    opened.addEventListener('afterprint', () => {
      URL.revokeObjectURL(address)
      opened.close()
    })
  } else {
    setTimeout(() => URL.revokeObjectURL(address), stayOpenFor * 1000)
  }
  return Boolean(opened)
}

export function dataUriToBlob(dataUri: string) {
  const comma = dataUri.indexOf(',')
  const [type] = dataUri.slice('data:'.length, comma).split(';')
  const bytes = Uint8Array.from(atob(dataUri.slice(comma + 1)), (char) => char.charCodeAt(0))
  return new Blob([bytes], { type })
}

export async function downloadBlob(blob: Blob, fileName: string) {
  // The app keeps no downloads.
  if (isPhoneShell()) return openInViewer(blob, fileName)
  const address = URL.createObjectURL(blob)
  const link = document.createElement('a')
  link.href = address
  link.target = '_blank'
  link.download = fileName
  link.click()
  // The browser may still be reading it when the click returns.
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}
