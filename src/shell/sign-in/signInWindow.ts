import { readAnswer } from '../../core/auth/parseUrl'
import { type SignInAnswer, signInChannel } from '../../core/auth/signInChannel'
import { windowFeatures } from '../../core/auth/windowFeatures'
import { deployment } from '../../core/deployment'
import { isPhoneShell } from '../../core/phone/shell'
import { openWindow, POPUPS_BLOCKED } from '../../core/phone/windows'

/** How long the person may take, in milliseconds. */
const TIME_OUT = 120_000
/** How often a browser's window is asked whether it is still there: it doesn't tell by itself. */
const CLOSED_CHECK = 500
/** How often the page must have been found there before a closed window counts. A busy browser is slow to cut it off. */
const ENOUGH_LOOKS = 3

const supportEnding = '\nif you continue to have trouble, please contact support.'

export const withSupportEnding = (text: string) => text + supportEnding

/** How a sign-in window ended: with an answer, with a problem in words, or with neither when the person left. */
interface SignInOutcome {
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

/** Whether the window shows a page of the authorization server, which it keeps to itself. */
function hasArrived({ location }: Window) {
  try {
    return location.href !== 'about:blank'
  } catch {
    return true
  }
}

/** Opens the authorization page under that name, and waits for what comes of the request with that state. */
export function openSignInWindow(address: string, state: string, name: string) {
  let cancel = () => {}

  const outcome = new Promise<SignInOutcome>((resolve) => {
    const signInWindow = openWindow(address, isPhoneShell() ? '_blank' : name, windowFeatures())
    if (!signInWindow) {
      resolve({ problem: POPUPS_BLOCKED })
      return
    }

    let isOpen = true
    const end = (outcome: SignInOutcome) => {
      if (!isOpen) return
      isOpen = false
      clearTimeout(timeOut)
      clearInterval(closedCheck)
      stopWaiting()
      window.removeEventListener('message', handleMessage)
      signInWindow.close()
      resolve(outcome)
    }
    cancel = () => end({})

    function handleMessage({ source, origin, data }: MessageEvent) {
      if (!source || source !== signInWindow?.window) return
      const isOwn = origin === location.origin
      if (data?.action === 'login-cancel' && (isOwn || origin === new URL(address).origin)) cancel()
      else if (isOwn && isAnswer(data)) end({ answer: data })
    }
    window.addEventListener('message', handleMessage)
    const stopWaiting = signInChannel.await(state, (answer) => end({ answer }))

    signInWindow.onLoadStart((loading) => {
      const answer = answerIn(loading)
      if (isAnswer(answer)) end({ answer })
    })
    signInWindow.onLoadError((message) => end({ problem: withSupportEnding(message.replace(/\.?$/, '.')) }))
    signInWindow.onExit(cancel)

    // Some authorization servers cut their window off. It then seems closed soon after their page has come, while the
    // person types the password there: only they can say that they have given up.
    let looksAtPage = 0
    // The answer of a window that has closed itself may still be on its way: it gets until the next look.
    let wasClosed = false
    const closedCheck = setInterval(() => {
      const { window: frame } = signInWindow
      if (!frame) return
      if (wasClosed) cancel()
      wasClosed = frame.closed && looksAtPage >= ENOUGH_LOOKS
      if (!frame.closed && hasArrived(frame)) looksAtPage++
    }, CLOSED_CHECK)
    const timeOut = setTimeout(() => end({ problem: 'Login timed out. Please try again.' }), TIME_OUT)
  })

  return { outcome, cancel }
}
