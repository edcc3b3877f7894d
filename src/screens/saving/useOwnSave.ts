import { computed, inject, nextTick, onScopeDispose, provide, reactive, ref } from 'vue'
import { leaveField } from '../../core/browser/leaveField'
import { detailsScreenKey, formHostKey } from '../../core/contexts'
import { NamedFailure, messages, Warning } from '../../core/messages'
import { createSavedAlong } from './savedAlong'
import { createUnfinishedWork } from './unfinishedWork'

/** Why a Save is refused. The form shows the errors. */
export const FAULTY = 'Please resolve all errors before continuing.'

export interface OwnSave {
  /** What is saved, for a failure that comes after the person has left. */
  name: () => string
  /** What the form says, once everything typed has reached the record. */
  isValid: () => boolean
  /** What a save rejects with while faulty fields stand in the way, if not with the usual words. */
  refusal?: () => Error | undefined
  save: () => unknown
  /** Whether something typed still waits for a save. The Save of a screen or form around must not pass over that. */
  hasChanges?: () => boolean
  /** The save does more than to keep what was typed, as moving parts. Only its own button does that. */
  isAction?: boolean
  /** The person can only look at it: forms inside lock their fields. */
  isReadonly?: () => boolean
}

/**
 * For forms that a button of their own saves: they complain when this Save is refused, not that of the screen around.
 * What stands in them can't reach that screen, which would store another record; but its Save also saves them. So does
 * that of a form around, before its own record: it may close then.
 *
 * Where people type what they would miss, `useGuardedSave` also asks whoever leaves without it.
 */
export function useOwnSave({
  name,
  isValid,
  refusal,
  save,
  hasChanges = () => false,
  isAction,
  isReadonly = () => false,
}: OwnSave) {
  const isSaving = ref(false)
  const refusedSaves = ref(0)
  const { waitFor, faulty, finish, beforeSending, takeLastSteps, isUnfinished } = createUnfinishedWork()
  const inner = createSavedAlong()
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  async function saveInner() {
    const [failure, ...others] = await inner.save()
    others.forEach((other) => messages.showErrorMessage(other))
    if (failure) throw failure
  }

  async function saveOnce() {
    leaveField()
    // At once: hosts lock their fields by it, or half of what is typed meanwhile would be stored.
    isSaving.value = true
    try {
      await finish()
      await nextTick()
      if (!isValid() || faulty.size > 0) {
        refusedSaves.value++
        throw refusal?.() ?? new Warning(FAULTY)
      }
      await saveInner()
      await takeLastSteps()
      await save()
      // The next record begins without complaints.
      refusedSaves.value = 0
    } catch (failure) {
      throw isOpen ? failure : new NamedFailure(`${name()}:`, failure)
    } finally {
      isSaving.value = false
    }
  }

  let running: Promise<void> | undefined
  /** Resolves only once the record is saved. A second call meanwhile gets the same save. */
  const processSave = () => (running ??= saveOnce().finally(() => (running = undefined)))

  /** What can't be stored as it stands would be lost without a word, too. */
  const isUnsaved = () => hasChanges() || faulty.size > 0

  /** The person has pressed a Save around this one. */
  async function saveAlong() {
    try {
      if (isUnsaved() && !isAction) await processSave()
      else await saveInner()
      // What was typed is forgotten once the stored record shows.
      await nextTick()
      if (isUnsaved()) throw new Warning('This is not done yet: it has a button of its own.')
    } catch (failure) {
      throw failure instanceof NamedFailure ? failure : new NamedFailure(`${name()}:`, failure)
    }
  }
  const around = inject(formHostKey, undefined)?.saveAlong({
    save: saveAlong,
    hasChanges: () => isUnsaved() || inner.hasChanges(),
    asksItself: true,
  })
  if (around) onScopeDispose(around)

  provide(
    formHostKey,
    reactive({ refusedSaves, waitFor, faulty, beforeSending, saveAlong: inner.add, isReadonly: computed(isReadonly) }),
  )
  provide(detailsScreenKey, undefined)
  return { isSaving, isUnfinished, processSave }
}
