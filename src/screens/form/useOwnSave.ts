import { inject, nextTick, onScopeDispose, provide, reactive, ref } from 'vue'
import { leaveField } from '../../core/browser/leaveField'
import { detailsScreenKey, formHostKey } from '../../core/contexts'
import { NamedFailure, Warning } from '../../core/messages'
import { createUnfinishedWork } from './unfinishedWork'

/** The form shows which. */
export const FAULTY = 'Please resolve all errors before continuing.'

interface OwnSave {
  /** What is saved, for a failure that comes after the person has left. */
  name: () => string
  /** What the form says, once everything typed has reached the record. */
  isValid: () => boolean
  /** What a save rejects with while faulty fields stand in the way, if not with the usual words. */
  refusal?: Error
  save: () => unknown
  /** Whether something typed still waits for a save. The Save of a details screen around must not pass over that. */
  hasChanges?: () => boolean
  /** It does more than to keep what was typed, as moving parts. Only its own button does that. */
  isAction?: boolean
}

/**
 * For forms that a button of their own saves: they complain when this Save is refused, not that of the screen around.
 * What stands in them can't reach that screen, which would store another record; but its Save also saves them.
 */
export function useOwnSave({
  name,
  isValid,
  refusal = new Warning(FAULTY),
  save,
  hasChanges = () => false,
  isAction,
}: OwnSave) {
  const isSaving = ref(false)
  const refusedSaves = ref(0)
  const { waitFor, finish, beforeSending, takeLastSteps, isRunning } = createUnfinishedWork()
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  async function saveOnce() {
    await finish()
    leaveField()
    await nextTick()
    if (!isValid()) {
      refusedSaves.value++
      throw refusal
    }
    isSaving.value = true
    try {
      await takeLastSteps()
      await save()
    } catch (failure) {
      throw isOpen ? failure : new NamedFailure(`${name()}:`, failure)
    } finally {
      isSaving.value = false
    }
  }

  let running: Promise<void> | undefined
  /** Resolves only once the record is saved. A second call meanwhile gets the same save. */
  const processSave = () => (running ??= saveOnce().finally(() => (running = undefined)))

  /** The person has pressed the Save of the screen around. */
  async function saveAlong() {
    if (!hasChanges()) return
    try {
      if (!isAction) await processSave()
      // What was typed is forgotten once the stored record shows.
      await nextTick()
      if (hasChanges()) throw new Warning('This is not done yet: it has a button of its own.')
    } catch (failure) {
      throw failure instanceof NamedFailure ? failure : new NamedFailure(`${name()}:`, failure)
    }
  }
  const screen = inject(detailsScreenKey, undefined)
  // Whoever leaves is asked by the form itself.
  if (screen) onScopeDispose(screen.saveAlong({ save: saveAlong, hasChanges: () => false }))

  provide(formHostKey, reactive({ refusedSaves, waitFor, beforeSending }))
  provide(detailsScreenKey, undefined)
  return { isSaving, isWaiting: isRunning, processSave }
}
