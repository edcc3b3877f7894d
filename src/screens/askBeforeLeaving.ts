import { inject, onScopeDispose } from 'vue'
import { routerKey } from 'vue-router'
import { cardHostKey } from '../core/contexts'
import { useMessages } from '../core/messages'
import { useAuth } from '../core/stores/auth'
import { useDevice } from '../core/stores/device'

/** Of all open screens and windows, each asking only when something there is not saved. */
const questions = new Set<() => boolean | Promise<boolean>>()

/** For signing out, which closes them all: false as soon as the person wants to stay. */
export async function mayLeaveAll() {
  for (const mayLeave of questions) if (!(await mayLeave())) return false
  return true
}

/** Whoever goes elsewhere is asked first when what they have changed here is not saved. */
export function askBeforeLeaving(hasChanges: () => boolean, forget: () => void) {
  const messages = useMessages()
  const auth = useAuth()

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
  const mayLeave = () => !auth.isAuthenticated || !hasChanges() || (asking ??= ask())

  questions.add(mayLeave)

  const beforeClose = inject(cardHostKey, undefined)?.beforeClose
  beforeClose?.(mayLeave)
  // A desktop's window stays when the page behind it changes.
  const leavesWithPage = !beforeClose || !useDevice().isDesktop
  const removeGuard = leavesWithPage && inject(routerKey, undefined)?.beforeEach(mayLeave)

  onScopeDispose(() => {
    questions.delete(mayLeave)
    if (removeGuard) removeGuard()
  })
}
