import { onScopeDispose } from 'vue'

/** Given none, a browser makes an error for each end, with the place in the code: a form that closes has a hundred. */
const OUTDATED = 'outdated'

/**
 * Of several requests only the newest counts, and none once the component is gone. Call what this returns to begin a
 * request; it answers with the function that tells whether that request still counts. Its `signal` is for `askUntil`.
 */
export function useNewestRequest() {
  let newest: AbortController | undefined
  const end = () => newest?.abort(OUTDATED)
  function begin() {
    end()
    const { signal } = (newest = new AbortController())
    return Object.assign(() => !signal.aborted, { signal })
  }
  onScopeDispose(end)
  return begin
}
