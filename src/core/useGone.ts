import { onScopeDispose } from 'vue'

/** For `askUntil`: reads end with the component alone, not when it asks for something else. */
export function useGone() {
  const gone = new AbortController()
  onScopeDispose(() => gone.abort(), true)
  return gone.signal
}
