import { inject, onScopeDispose, watch } from 'vue'
import { type RouteLocationNormalized, routerKey } from 'vue-router'
import { usernameOf } from '../../core/auth/heldTokens'
import { cardHostKey } from '../../core/contexts'
import { createLeaveQuestions } from '../../core/leaveQuestions'
import { messages } from '../../core/messages'
import { askOnTheWay, isFollowed } from '../../core/navigation'
import { useAuth } from '../../core/stores/auth'

/** Of all open screens and windows, each asking only when something there is not saved. */
const questions = createLeaveQuestions()

/** For signing out, which closes them all: false as soon as the person wants to stay. */
export const mayLeaveAll = questions.mayLeave

interface Words {
  title: string
  text: string
}

const unsaved: Words = { title: 'Leave without saving?', text: 'What you have changed here is not saved.' }
const onItsWay: Words = {
  title: 'Leave before it is saved?',
  text: 'It is still on its way to the service. You will be told if it can’t be saved.',
}

/**
 * Whoever goes elsewhere is asked first when what they have changed here is not saved, or not yet. Returns the question,
 * for ways out that lead over no other address: it answers whether the person goes.
 */
export function askBeforeLeaving(
  hasChanges: () => boolean,
  forget: () => void,
  isSaving = () => false,
  wordsOf = () => (isSaving() ? onItsWay : unsaved),
  /** Whether a save is still at work, or what follows it. */
  isBusy = isSaving,
) {
  const auth = useAuth()
  /** Whoever has typed here is signed in, or has only been interrupted, and nobody else has signed in since. */
  const isTheirs = () => {
    const { token, interrupted } = auth
    return interrupted ? !token || usernameOf(token) === interrupted : auth.isAuthenticated
  }
  const isUnsaved = () => isTheirs() && (isSaving() || hasChanges())

  /** Whoever is asked while a save is on its way goes on once it is done. If it fails, they stay with what they have typed. */
  const saved = () =>
    new Promise<boolean>((resolve) => {
      // What the screen does at its end may lead elsewhere, too.
      const settle = () => setTimeout(() => resolve(!hasChanges()))
      watch(() => isSaving() || isBusy(), settle, { once: true })
    })

  /** One question, however often the person presses Back. */
  let asking: Promise<boolean> | undefined
  async function ask() {
    const { title, text } = wordsOf()
    const leaves = await messages.showConfirm(text, title, 'warning', {
      confirmButtonText: 'Leave',
      cancelButtonText: 'Stay',
      settled: isSaving() ? saved() : undefined,
    })
    // The way may lead over several addresses.
    if (leaves) forget()
    asking = undefined
    return leaves
  }
  const mayLeave = () => !isUnsaved() || (asking ??= ask())
  const mayGo = ({ fullPath }: RouteLocationNormalized) => isFollowed(fullPath) || askOnTheWay(mayLeave())

  const forgetQuestion = questions.add(mayLeave)
  const host = inject(cardHostKey, undefined)
  const removeQuestion = host?.beforeClose?.(mayLeave)
  const removeGuard = host?.outlivesPage ? undefined : inject(routerKey, undefined)?.beforeEach(mayGo)

  /** Reloading the page or closing its tab: the browser asks in words of its own. */
  const warn = (event: BeforeUnloadEvent) => isUnsaved() && event.preventDefault()
  window.addEventListener('beforeunload', warn)

  onScopeDispose(() => {
    forgetQuestion()
    window.removeEventListener('beforeunload', warn)
    removeQuestion?.()
    removeGuard?.()
  })
  return mayLeave
}
