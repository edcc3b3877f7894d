import { onScopeDispose } from 'vue'

/**
 * Of several requests only the newest counts, and none once the component is gone. Call what this returns to begin a
 * request; it answers with the function that tells whether that request still counts. Its `signal` is for `askUntil`.
 */
export function useNewestRequest() {
  let newest = new AbortController()
  function begin() {
    newest.abort()
    newest = new AbortController()
    const { signal } = newest
    return Object.assign(() => !signal.aborted, { signal })
  }
  onScopeDispose(begin)
  return begin
}
