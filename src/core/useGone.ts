import { onScopeDispose } from 'vue'

/** Says that the component is gone, to `askUntil`: for reads that a later one of its own doesn't make needless. */
export function useGone() {
  const gone = new AbortController()
  onScopeDispose(() => gone.abort(), true)
  return gone.signal
}
