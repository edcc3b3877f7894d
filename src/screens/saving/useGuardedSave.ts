import { toRef } from 'vue'
import type { DataRecord } from '../../core/types'
import { useUnsavedChanges } from './useUnsavedChanges'
import { useOwnSave } from './useOwnSave'

interface Editor {
  /** What is edited, for a failure that comes after the person has left. */
  name: () => string
  /** The record, once it is there. */
  item: () => DataRecord | undefined
  isValid: () => boolean
  /** What a save rejects with while faulty fields stand in the way, if not with the usual words. */
  refusal?: Error
  /** Answers false when the person has thought better of it. */
  save: () => unknown
  /** It does more than to keep what was typed, as moving parts. */
  isAction?: boolean
  /** The person can only look at it. */
  isReadonly?: () => boolean
}

/** For editors of a record with a Save of their own: whoever goes elsewhere without it is asked first. */
export function useGuardedSave({ name, item, isValid, refusal, save, isAction, isReadonly }: Editor) {
  const { isSaving, isWaiting, processSave } = useOwnSave({
    name,
    isValid,
    refusal,
    isAction,
    isReadonly,
    hasChanges: () => unsaved.hasChanges(),
    async save() {
      if ((await save()) !== false) unsaved.forget()
    },
  })
  const unsaved = useUnsavedChanges({ item: toRef(item) }, { loading: isSaving, storing: isSaving, isWaiting })

  return { isSaving, processSave, beginChanges: unsaved.begin }
}
