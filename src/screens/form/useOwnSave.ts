import { nextTick, onScopeDispose, provide, reactive, ref } from 'vue'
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
}

/**
 * For forms that a button of their own saves: they complain when this Save is refused, not that of the screen around.
 * What stands in them can't reach that screen, which would store another record.
 */
export function useOwnSave({ name, isValid, refusal = new Warning(FAULTY), save }: OwnSave) {
  const isSaving = ref(false)
  const refusedSaves = ref(0)
  const { waitFor, finish, isRunning } = createUnfinishedWork()
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  /** Resolves only once the record is saved. */
  async function processSave() {
    await finish()
    leaveField()
    await nextTick()
    if (!isValid()) {
      refusedSaves.value++
      throw refusal
    }
    isSaving.value = true
    try {
      await save()
    } catch (failure) {
      throw isOpen ? failure : new NamedFailure(`${name()}:`, failure)
    } finally {
      isSaving.value = false
    }
  }

  provide(formHostKey, reactive({ refusedSaves, waitFor }))
  provide(detailsScreenKey, undefined)
  return { isSaving, isWaiting: isRunning, processSave }
}
