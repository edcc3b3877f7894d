import { watch } from 'vue'
import { Warning } from '../../core/messages'
import type { EntityAction } from '../../core/types'
import { useRecordRows } from './useRecordRows'

interface Closing<Items> {
  /** Whether the record, as it stands in the form, would be closed by saving it. */
  isClosing: () => boolean
  read: () => Promise<Items>
  isAffected: (action: EntityAction) => boolean
}

/** What may keep a record from being closed. It is looked up only for one that is about to be. */
export function useOpenItems<Items>({ isClosing, read, isAffected }: Closing<Items>) {
  const readIfClosing = async () => (isClosing() ? read() : undefined)
  const { rows: openItems, load } = useRecordRows(readIfClosing, isAffected)
  watch(isClosing, load)

  /** What is open by now, for a save: a colleague may have closed or added some since. */
  async function readAgain() {
    if (!(await load())) throw new Warning('Nothing is saved: what is still open could not be looked up. Try again.')
    return openItems.value
  }

  return { openItems, readAgain }
}
