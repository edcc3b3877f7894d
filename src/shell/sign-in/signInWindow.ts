import { takeEndSessionPage } from '../../core/auth/endSession'
import { readAnswer } from '../../core/auth/parseUrl'
import { windowFeatures } from '../../core/auth/windowFeatures'
import { uuid4 } from '../../core/ids'
import { openWindow, POPUPS_BLOCKED } from '../../core/phone/windows'
import { deployment } from '../../core/deployment'
import { useDevice } from '../../core/stores/device'

/** How long the person may take, in milliseconds. */
const TIME_OUT = 120_000
/** How long the end of the last session may take to come back to us, in milliseconds. */
const SIGN_OUT_PATIENCE = 5_000
/** How often a browser's window is asked whether it is still there: it doesn't tell by itself. */
const CLOSED_CHECK = 500

const supportEnding = '\nif you continue to have trouble, please contact support.'

export const withSupportEnding = (text: string) => text + supportEnding

/** The query with which the authorization server sends the person back: a code, or the reason why there is none. */
export type SignInAnswer = Record<string, string>

/** How a sign-in window ended: with an answer, with a problem in words, or with neither when the person left. */
export interface SignInOutcome {
  answer?: SignInAnswer
  problem?: string
}

/** Any page may carry a `code` in its address: only the address to which phones are sent back counts. */
function answerIn(address: string): SignInAnswer | undefined {
  const { protocol, host } = new URL(address)
  return protocol === 'https:' && host === deployment.appHost ? readAnswer(address) : undefined
}

const isAnswer = (answer: unknown): answer is SignInAnswer =>
  typeof answer === 'object' && answer !== null && ('code' in answer || 'error' in answer)

/**
 * Opens the authorization page and waits for what comes of it. A browser allows one window for one press, so the same
 * one ends the last session before: the authorization page follows when the window is back on our "/sign-out" page.
 */
export function openSignInWindow(address: string, endLastSignIn?: () => Promise<void>) {
  let cancel = () => {}

  const outcome = new Promise<SignInOutcome>((resolve) => {
    const firstPage = endLastSignIn ? 'about:blank' : address
    const signInWindow = openWindow(firstPage, useDevice().isDesktop ? uuid4() : '_blank', windowFeatures())
    if (!signInWindow) {
      resolve({ problem: POPUPS_BLOCKED })
      return
    }

    let isOpen = true
    const end = (outcome: SignInOutcome) => {
      if (!isOpen) return
      isOpen = false
      clearTimeout(timeOut)
      clearTimeout(signOutTimeOut)
      clearInterval(closedCheck)
      window.removeEventListener('message', handleMessage)
      signInWindow.close()
      resolve(outcome)
    }
    cancel = () => end({})

    function handleMessage({ source, origin, data }: MessageEvent) {
      if (!source || source !== signInWindow?.window) return
      const isOwn = origin === location.origin
      if (data?.action === 'signed-out' && isOwn) showSignInPage()
      else if (data?.action === 'login-cancel' && (isOwn || origin === new URL(address).origin)) cancel()
      else if (isOwn && isAnswer(data)) end({ answer: data })
    }
    window.addEventListener('message', handleMessage)

    let signOutTimeOut: ReturnType<typeof setTimeout> | undefined
    const show = (page: string) => signInWindow.window?.location.replace(page)
    function showSignInPage() {
      clearTimeout(signOutTimeOut)
      show(address)
    }
    void endLastSignIn?.().then(() => {
      if (!isOpen) return
      const endSessionPage = takeEndSessionPage()
      if (!endSessionPage) return showSignInPage()
      show(endSessionPage)
      signOutTimeOut = setTimeout(showSignInPage, SIGN_OUT_PATIENCE)
    })

    signInWindow.onLoadStart((loading) => {
      const answer = answerIn(loading)
      if (isAnswer(answer)) end({ answer })
    })
    signInWindow.onLoadError((message) => end({ problem: withSupportEnding(message.replace(/\.?$/, '.')) }))
    signInWindow.onExit(cancel)

    // The answer of a window that has closed itself may still be on its way: it gets until the next look.
    let wasClosed = false
    const closedCheck = setInterval(() => {
      if (wasClosed) cancel()
      wasClosed = Boolean(signInWindow.window?.closed)
    }, CLOSED_CHECK)
    const timeOut = setTimeout(() => end({ problem: 'Login timed out. Please try again.' }), TIME_OUT)
  })

  return { outcome, cancel }
}
