import type { QDialog } from 'quasar'
import { provide, type Ref } from 'vue'
import { cardHostKey, headingLevelKey } from '../core/contexts'
import { createLeaveQuestions } from '../core/leaveQuestions'

/** Whatever a window holds can close it, and is asked before anybody else does. */
export function useWindow(dialog: Readonly<Ref<QDialog | null>>, hide: () => void, outlivesPage: boolean) {
  const { add, mayLeave } = createLeaveQuestions()

  async function close() {
    if (await mayLeave()) hide()
    // The question has taken the focus along.
    else dialog.value?.focus()
  }

  provide(cardHostKey, { close, outlivesPage, beforeClose: add })
  provide(headingLevelKey, 3)
  return { close, mayClose: mayLeave }
}
