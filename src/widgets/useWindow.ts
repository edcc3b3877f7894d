import type { QDialog } from 'quasar'
import { provide, type Ref } from 'vue'
import { type CardHost, cardHostKey } from '../core/contexts'

type MayClose = () => boolean | Promise<boolean>

/** Whatever a window holds can close it, and is asked before anybody else does. */
export function useWindow(dialog: Readonly<Ref<QDialog | null>>, hide: () => void, outlivesPage: boolean) {
  const questions = new Set<MayClose>()

  async function mayClose() {
    for (const ask of questions) if (!(await ask())) return false
    return true
  }

  async function close() {
    if (await mayClose()) hide()
    // The question has taken the focus along.
    else dialog.value?.focus()
  }

  const host: CardHost = {
    close,
    outlivesPage,
    beforeClose(ask) {
      questions.add(ask)
      return () => questions.delete(ask)
    },
  }
  provide(cardHostKey, host)
  return { close, mayClose }
}
