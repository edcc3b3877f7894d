import { onScopeDispose } from 'vue'

/**
 * Of several requests only the newest counts, and none once the component is gone. Call what this returns to begin a
 * request; it answers with the function that tells whether that request still counts.
 */
export function useNewestRequest() {
  let newest = 0
  function begin() {
    const own = ++newest
    return () => own === newest
  }
  onScopeDispose(begin)
  return begin
}
