import type { EntityAction } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { useEntityActions } from '../../core/useEntityActions'

/**
 * Rows that belong to one record: read when their block shows, and again when one of them has been created, changed or
 * deleted elsewhere. Rows that are there stay until the new ones arrive.
 */
export function useRecordRows<Rows>(read: () => Promise<Rows>, isAffected: (action: EntityAction) => boolean) {
  const { answer: rows, reading, failed, load } = useAnswer(read)

  useEntityActions((action) => {
    if (action.action !== 'fetch' && isAffected(action)) void load()
  })
  void load()

  return { rows, reading, failed, load }
}
