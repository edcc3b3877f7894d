import { onScopeDispose } from 'vue'
import { giveUp } from './api/whoAsks'

/** For `askUntil`: reads end with the component alone, not when it asks for something else. */
export function useGone() {
  const gone = new AbortController()
  onScopeDispose(() => giveUp(gone), true)
  return gone.signal
}
