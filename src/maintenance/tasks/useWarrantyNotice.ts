import { ApiService } from '../../core/api/ApiService'
import { fieldsLeft } from '../../core/browser/leaveField'
import { messages } from '../../core/messages'
import { useNewestRequest } from '../../core/useNewestRequest'

/** Shows what the service has to say of a warranty. Only the newest question counts. */
export function useWarrantyNotice() {
  const beginRequest = useNewestRequest()
  let asked = 0

  /** Resolves with the notice, if there is any. Without a question, the answers to earlier ones are dropped. */
  return async function ask(question?: string) {
    const isCurrent = beginRequest()
    const turn = ++asked
    if (!question) return
    try {
      const path = `/warranties/warrantyclaims/${question}`
      const { message } = (await ApiService.get<{ message?: string | null }>(path, null)).data
      if (!isCurrent() || !message) return
      // By then, something else may have been chosen. A window that was closed has asked nothing more.
      const holds = fieldsLeft().then(() => turn === asked)
      void messages.showAlert(message, 'Warranty Notification', holds)
      return message
    } catch (failure) {
      if (isCurrent()) messages.showErrorMessage(failure)
    }
  }
}
