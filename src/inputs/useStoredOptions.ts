import { onMounted } from 'vue'
import { useMessages } from '../core/messages'

/** Options that a store keeps for all forms: read now if none has needed them before. */
export function useStoredOptions(isKnown: () => boolean, fetch: () => Promise<void>, onReady: () => void) {
  onMounted(async () => {
    if (!isKnown()) await fetch().catch(useMessages().showErrorMessage)
    onReady()
  })
}
