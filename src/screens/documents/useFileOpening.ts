import { ref, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { dataUriToBlob, downloadBlob, openBlob } from '../../core/browser/blobs'
import { inTime, PATIENCE } from '../../core/inTime'
import { NamedFailure, messages } from '../../core/messages'
import { isPhoneShell } from '../../core/phone/shell'
import { openWindow } from '../../core/phone/windows'
import { useNewestRequest } from '../../core/useNewestRequest'
import { isPicture } from './fileKind'
import { fileTitle } from './fileTitle'
import type { StoredDocument } from './useDocuments'

export interface Picture {
  name: string
  /** As a data URL. */
  file: string
}

/** Shows the file of a document: a picture here, anything else in a window, in the phone's browser or as a download. */
export function useFileOpening() {
  const beginRequest = useNewestRequest()
  /** The id of the document that is being opened. */
  const openingId = ref<number>()
  const picture = shallowRef<Picture>()

  async function openInPhoneBrowser(documentId: number, isCurrent: () => boolean) {
    const reading = ApiService.fetchItemAction<{ url: string }>('documents', 'attachment', documentId, 'file')
    const { data } = await inTime(reading)
    if (isCurrent()) openWindow(data.url, '_system')
  }

  async function openHere({ documentId, name }: StoredDocument, isCurrent: () => boolean) {
    // On a weak line it may take minutes to arrive.
    const { data } = await inTime(ApiService.fetchDocument<Picture>(documentId), 10 * PATIENCE)
    if (!data?.file) throw new Error('The service has not sent its content.')
    if (!isCurrent()) return
    if (isPicture(name)) {
      picture.value = { name: fileTitle(name), file: data.file }
      return
    }
    const blob = dataUriToBlob(data.file)
    // Anybody may have uploaded it: a page would run as one of ours.
    await (blob.type === 'application/pdf' ? openBlob(blob, name) : downloadBlob(blob, name))
  }

  async function open(document: StoredDocument) {
    if (openingId.value) return messages.showWarningMessage('Only one file may be downloaded at a time.')
    const { documentId, name } = document
    const isCurrent = beginRequest()
    openingId.value = documentId
    try {
      if (isPhoneShell() && !isPicture(name)) await openInPhoneBrowser(documentId, isCurrent)
      else await openHere(document, isCurrent)
    } catch (failure) {
      if (isCurrent()) messages.showErrorMessage(new NamedFailure(`${fileTitle(name)} could not be opened:`, failure))
    } finally {
      openingId.value = undefined
    }
  }

  return { openingId, picture, open }
}
