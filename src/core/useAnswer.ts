import { ref, shallowRef } from 'vue'
import { askUntil } from './api/whoAsks'
import { inTime } from './inTime'
import { messages } from './messages'
import { useNewestRequest } from './useNewestRequest'

/**
 * What must be read before something can show. A failure is told, and leaves the former answer in place; whoever shows
 * that it has `failed` offers to read it again.
 */
export function useAnswer<Data, Args extends unknown[]>(read: (...args: Args) => Promise<Data>) {
  const beginRead = useNewestRequest()
  const answer = shallowRef<Data>()
  const reading = ref(true)
  const failed = ref(false)

  /** Resolves to whether the answer came, and no later one was asked for meanwhile. */
  async function load(...args: Args) {
    const isCurrent = beginRead()
    reading.value = true
    failed.value = false
    try {
      const data = await inTime(askUntil(isCurrent.signal, () => read(...args)))
      if (!isCurrent()) return false
      answer.value = data
      return true
    } catch (failure) {
      if (!isCurrent()) return false
      failed.value = true
      messages.showErrorMessage(failure)
      return false
    } finally {
      if (isCurrent()) reading.value = false
    }
  }

  return { answer, reading, failed, load }
}
