import { onScopeDispose } from 'vue'
import { giveUp } from './api/whoAsks'

/**
 * Of several requests only the newest counts, and none once the component is gone. Call what this returns to begin a
 * request; it answers with the function that tells whether that request still counts. Its `signal` is for `askUntil`.
 */
export function useNewestRequest() {
  let newest: AbortController | undefined
  const end = () => giveUp(newest)
  function begin() {
    end()
    const { signal } = (newest = new AbortController())
    return Object.assign(() => !signal.aborted, { signal })
  }
  onScopeDispose(end)
  return begin
}
