import { inject, onScopeDispose, watch } from 'vue'
import { routerKey } from 'vue-router'
import { leaveField } from '../../core/browser/leaveField'
import { useMessages } from '../../core/messages'
import { useAuth } from '../../core/stores/auth'
import type { DataRecord } from '../../core/types'
import { jj } from '../../core/values'
import { typedChanges } from './typedChanges'
import type { DetailsRecord } from './useDetailsRecord'
import type { RecordSaving } from './useRecordSaving'

/** Whoever goes elsewhere is asked first when what they have typed is not saved. */
export function useUnsavedChanges({ item, original }: DetailsRecord, { loading, isWaiting }: RecordSaving) {
  const messages = useMessages()
  const auth = useAuth()

  /** The record as the person found it: controls and views fill in some fields by themselves. */
  let found: DataRecord | undefined
  const begin = () => void (found ??= jj(item.value))
  const forget = () => void (found = undefined)
  watch(original, (newer) => found && (found = newer))

  function hasChanges() {
    if (!found) return false
    leaveField()
    return isWaiting() || Object.keys(typedChanges(item.value ?? {}, found)).length > 0
  }

  /** One question, however often the person presses Back. */
  let asking: Promise<boolean> | undefined
  async function ask() {
    const buttons = { confirmButtonText: 'Leave', cancelButtonText: 'Stay' }
    const text = 'What you have changed here is not saved.'
    const leaves = await messages.showConfirm(text, 'Leave without saving?', 'warning', buttons)
    // The way may lead over several addresses.
    if (leaves) forget()
    asking = undefined
    return leaves
  }
  const removeGuard = inject(routerKey, undefined)?.beforeEach(
    () => !auth.isAuthenticated || loading.value || !hasChanges() || (asking ??= ask()),
  )
  onScopeDispose(() => removeGuard?.())

  return { begin, forget }
}
