import { ref } from 'vue'
import { leaveField } from '../../core/browser/leaveField'
import type { DataRecord } from '../../core/types'
import { useGuardedSave } from './useGuardedSave'

/** What is said of a form to the frame around it, with its title and commands. */
export interface FormFrame {
  title: string
  /** The record that is edited, once it is there: whoever leaves is asked when it has changed. */
  item: DataRecord | undefined
  /** The record as it was read, where that happens again while it shows. */
  original?: DataRecord
  /** What the form says. */
  isValid: boolean
  /** What Save says while the form is faulty, if not the usual words. */
  refusal?: Error
  /** The person may only look at it, as `canSave` tells. The forms inside lock their fields, too. */
  readonly?: boolean
  /** What it rejects with is shown, and the form stays. */
  save: () => unknown
  /** Offers Delete. Answers false when the person has thought better of it. */
  remove?: () => Promise<boolean>
}

/** Saves and deletes what the form edits. */
export function useFormFrame(form: Readonly<FormFrame>) {
  const { isSaving, processSave, guarded, forget } = useGuardedSave({
    name: () => form.title,
    item: () => form.item,
    original: () => form.original,
    isValid: () => form.isValid,
    refusal: () => form.refusal,
    isReadonly: () => Boolean(form.readonly),
    save: () => form.save(),
  })

  const isRemoving = ref(false)
  /** Resolves to whether it is deleted. */
  async function processRemoval() {
    if (!form.remove) return false
    isRemoving.value = true
    try {
      const isRemoved = await form.remove()
      if (isRemoved) forget()
      return isRemoved
    } finally {
      isRemoving.value = false
    }
  }

  /**
   * The key of the fields, which are drawn anew with each: they keep what can't be stored, as half a date, and hear nothing
   * where the record is as empty as before.
   */
  const attempt = ref(0)
  /** The person gives up what they have typed. */
  function startAnew(undo: () => void) {
    // A field that has the focus would write into the record again as it goes.
    leaveField()
    undo()
    attempt.value++
  }

  return { isSaving, isRemoving, processSave, processRemoval, guarded, attempt, startAnew }
}
