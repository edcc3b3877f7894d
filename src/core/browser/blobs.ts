import { messages } from '../messages'
import { POPUPS_BLOCKED } from '../phone/windows'

/** Shows a file in a window of its own for as many seconds, or prints it and closes the window. */
export function openBlob(blob: Blob, target: string, { stayOpenFor = 300, print = false } = {}) {
  const address = URL.createObjectURL(blob)
  const size = `height=${screen.height * 0.75},width=${screen.height * 0.58}`

  setTimeout(() => {
    // Not through the phone's in-app browser: an object address is known to this page's own windows only.
    const opened = window.open(address, target, `${size},location=no,menubar=no,titlebar=yes,toolbar=no`)
    if (!opened) {
      URL.revokeObjectURL(address)
      messages.showWarningMessage(POPUPS_BLOCKED)
    } else if (print) {
      opened.addEventListener('load', () => opened.print())
      opened.addEventListener('afterprint', () => {
        URL.revokeObjectURL(address)
        opened.close()
      })
    } else {
      setTimeout(() => URL.revokeObjectURL(address), stayOpenFor * 1000)
    }
  })
}

export function dataUriToBlob(dataUri: string) {
  const comma = dataUri.indexOf(',')
  const [type] = dataUri.slice('data:'.length, comma).split(';')
  const bytes = Uint8Array.from(atob(dataUri.slice(comma + 1)), (char) => char.charCodeAt(0))
  return new Blob([bytes], { type })
}

export function downloadBlob(blob: Blob, fileName: string) {
  const address = URL.createObjectURL(blob)
  const link = document.createElement('a')
  link.href = address
  link.target = '_blank'
  link.download = fileName
  link.click()
  // The browser may still be reading it when the click returns.
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}
