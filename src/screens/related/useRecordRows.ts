import { ref, shallowRef } from 'vue'
import { useMessages } from '../../core/messages'
import type { EntityAction } from '../../core/types'
import { useEntityActions } from '../../core/useEntityActions'
import { useNewestRequest } from '../../core/useNewestRequest'

/**
 * Rows that belong to one record: read when their block shows, and again when one of them has been created, changed or
 * deleted elsewhere. Rows that are there stay until the new ones arrive.
 */
export function useRecordRows<Rows>(read: () => Promise<Rows>, isAffected: (action: EntityAction) => boolean) {
  const messages = useMessages()
  const rows = shallowRef<Rows>()
  const status = ref<'loading' | 'ready' | 'failed'>('loading')
  const beginRead = useNewestRequest()

  async function load() {
    const isCurrent = beginRead()
    status.value = 'loading'
    try {
      const answer = await read()
      if (!isCurrent()) return
      rows.value = answer
      status.value = 'ready'
    } catch (failure) {
      if (!isCurrent()) return
      status.value = 'failed'
      messages.showErrorMessage(failure)
    }
  }

  useEntityActions((action) => {
    if (action.action !== 'fetch' && isAffected(action)) void load()
  })
  void load()

  return { rows, status, load }
}
