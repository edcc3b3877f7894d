import { inject, onScopeDispose, watch } from 'vue'
import { routerKey } from 'vue-router'
import { convertDates } from '../../core/api/convertDates'
import { useMessages } from '../../core/messages'
import { useAuth } from '../../core/stores/auth'
import { useUser } from '../../core/stores/user'
import type { CardParameters, DataRecord } from '../../core/types'
import { isRecord, jj } from '../../core/values'
import { typedChanges } from './typedChanges'
import type { DetailsRecord } from './useDetailsRecord'

/**
 * Nobody loses what they have typed but not saved: whoever goes elsewhere is asked first. What ends without asking, as
 * the session, or a page that the phone gave up during a call, finds it again when the record is opened the next time.
 */
export function useUnsavedChanges(
  record: DetailsRecord,
  { parameters, isSaving }: { parameters: () => CardParameters; isSaving: () => boolean },
) {
  const { status, item, original, entity, shownKey } = record
  const messages = useMessages()
  const auth = useAuth()
  const { personId } = useUser().data ?? {}

  /** A new record as it was before the person began: controls fill in what a blank lacks. */
  let blank: DataRecord | undefined
  const begin = () => void (blank ??= jj(item.value))

  function changes() {
    // Fields report what was typed when they are left, and this one stays.
    document.activeElement?.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
    const before = shownKey.value ? original.value : blank
    return before && item.value ? typedChanges(item.value, before) : {}
  }

  /** Where in the tab's storage the typed text waits. */
  let keptAt: string | undefined

  /** What there is now needs no saving any more. */
  function forget() {
    original.value = blank = jj(item.value) ?? {}
    if (keptAt) sessionStorage.removeItem(keptAt)
  }

  const place = () => `unsaved ${JSON.stringify([personId, entity.value?.entityId, shownKey.value ?? parameters()])}`

  function keep() {
    const typed = changes()
    if (!Object.keys(typed).length) return
    keptAt = place()
    sessionStorage.setItem(keptAt, JSON.stringify(typed))
  }

  function restore() {
    const text = sessionStorage.getItem(place())
    sessionStorage.removeItem(place())
    const typed = text && convertDates(JSON.parse(text), 'incoming')
    if (!isRecord(typed) || !item.value || record.isReadonly.value) return
    begin()
    Object.assign(item.value, typed)
    if (Object.keys(changes()).length) messages.showMessage('What you typed here before is back. It is not saved yet.')
  }
  watch(status, (now) => now === 'ready' && restore(), { flush: 'sync' })

  // A phone says no more than this before it gives up a page.
  const followPage = () => (document.hidden ? keep() : sessionStorage.removeItem(place()))
  document.addEventListener('visibilitychange', followPage)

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
    () => !auth.isAuthenticated || isSaving() || !Object.keys(changes()).length || (asking ??= ask()),
  )

  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', followPage)
    removeGuard?.()
    // A save that goes on without the person may still fail.
    if (!auth.isAuthenticated || isSaving()) keep()
  })

  return { begin, forget }
}
