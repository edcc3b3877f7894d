import { toRef } from 'vue'
import type { DataRecord } from '../../core/types'
import { type OwnSave, useOwnSave } from './useOwnSave'
import { useUnsavedChanges } from './useUnsavedChanges'

interface GuardedSave extends Omit<OwnSave, 'hasChanges'> {
  /** What is edited, once it is there. */
  item: () => DataRecord | undefined
  /** As it was read, where that happens again while it shows. */
  original?: () => DataRecord | undefined
  /** Whether there is more to lose, as in further steps. */
  holdsMore?: () => boolean
  /** Answers false when the person has thought better of it. */
  save: () => unknown
}

/**
 * For forms with a Save of their own: whoever goes elsewhere without it is asked first. That needs `v-bind="guarded"` on
 * the element around the fields.
 */
export function useGuardedSave({ item, original, holdsMore = () => false, save, ...own }: GuardedSave) {
  const { isSaving, isUnfinished, processSave } = useOwnSave({
    ...own,
    hasChanges: () => unsaved.hasChanges(),
    async save() {
      if ((await save()) !== false) unsaved.forget()
    },
  })
  const unsaved = useUnsavedChanges(
    { item: toRef(item), original: original && toRef(original) },
    { loading: isSaving, storing: isSaving, isUnfinished: () => isUnfinished() || holdsMore() },
  )

  const { guarded, forget, hasChanges, mayLeave } = unsaved
  return { isSaving, processSave, guarded, forget, hasChanges, mayLeave }
}
