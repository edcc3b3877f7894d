import { inject, nextTick, provide, reactive, ref } from 'vue'
import { leaveField } from '../../core/browser/leaveField'
import { detailsScreenKey } from '../../core/contexts'
import { createUnfinishedWork } from './unfinishedWork'

interface OwnSave {
  /** What the form says, once everything typed has reached the record. */
  isValid: () => boolean
  /** Says that faulty fields stand in the way; the form shows which. */
  refuse: () => void
  save: () => unknown
}

/**
 * For forms that a button of their own saves. To them this is the details screen: they complain when its Save is
 * refused, not that of the screen around.
 */
export function useOwnSave({ isValid, refuse, save }: OwnSave) {
  const isSaving = ref(false)
  const refusedSaves = ref(0)
  const unfinishedWork = createUnfinishedWork()

  async function processSave() {
    await unfinishedWork.finish()
    leaveField()
    await nextTick()
    if (!isValid()) {
      refusedSaves.value++
      return refuse()
    }
    isSaving.value = true
    try {
      await save()
    } finally {
      isSaving.value = false
    }
  }

  const outer = inject(detailsScreenKey, undefined)
  provide(
    detailsScreenKey,
    reactive({
      processSave,
      networkActivity: isSaving,
      loading: isSaving,
      disableChildTemplateSchemata: [],
      refusedSaves,
      waitFor: unfinishedWork.waitFor,
      showBlock: (title: string) => outer?.showBlock(title),
    }),
  )
  return { isSaving, processSave }
}
