import { computed, inject, shallowRef, watch } from 'vue'
import { LostAnswer } from '../../core/api/LostAnswer'
import { detailsScreenKey } from '../../core/contexts'
import type { DataRecord } from '../../core/types'
import { dispositionOf } from '../../core/workflowSteps'
import type { LineChoice } from './documentLine'

/**
 * For commands that make the next document from the one on screen: what people choose for it, which ends when the
 * document is closed elsewhere. The service goes by the document as it is stored, not by what is typed, and so do they.
 */
export function useDocumentChoice(
  kind: 'PurchaseRequisition' | 'PurchaseOrder',
  item: () => DataRecord,
  /** The next document is there, which may have closed this one, and people are not done with it. */
  isUnfinished = () => false,
) {
  const screen = inject(detailsScreenKey, undefined)
  const document = computed(() => screen?.original ?? item())
  const isOpen = computed(() => dispositionOf(kind, document.value).status?.name === 'Open')

  const choice = shallowRef<LineChoice>()
  const close = () => (choice.value = undefined)
  watch(isOpen, () => {
    if (!isUnfinished()) close()
  })

  /** Before the choice begins. Resolves to whether everything typed is stored by now, and the document is still open. */
  const isSaved = async () => (screen ? await screen.saveChanges() : true) && isOpen.value

  /** The next document may be there although its answer got lost: what is left for it must be read anew first. */
  async function closeIfLost(conversion: Promise<void>) {
    try {
      await conversion
    } catch (failure) {
      if (failure instanceof LostAnswer) close()
      throw failure
    }
  }

  return { document, isOpen, isSaved, choice, close, closeIfLost }
}
