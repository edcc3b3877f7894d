import { ref, shallowRef } from 'vue'
import { useMessages } from '../core/messages'
import { useNewestRequest } from '../core/useNewestRequest'

/** What a control must know from the service before it can show. A failed read leaves the former answer in place. */
export function useAnswer<Data>() {
  const messages = useMessages()
  const beginRead = useNewestRequest()
  const answer = shallowRef<Data>()
  const reading = ref(true)

  /** Resolves to whether the answer came, and no later one was asked for meanwhile. */
  async function take(read: Promise<Data>) {
    const isCurrent = beginRead()
    reading.value = true
    try {
      const data = await read
      if (!isCurrent()) return false
      answer.value = data
      return true
    } catch (failure) {
      if (isCurrent()) messages.showErrorMessage(failure)
      return false
    } finally {
      if (isCurrent()) reading.value = false
    }
  }

  return { answer, reading, take }
}
