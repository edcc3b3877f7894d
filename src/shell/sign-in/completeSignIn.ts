import { NoAnswer, UNREACHED } from '../../core/api/NoAnswer'
import { usernameOf } from '../../core/auth/heldTokens'
import type { SignInAnswer } from '../../core/auth/signInChannel'
import { constants } from '../../core/constants'
import { useApp } from '../../core/stores/app'
import { useAuth } from '../../core/stores/auth'
import { useUser } from '../../core/stores/user'
import type { DataValue } from '../../core/types'
import { withSupportEnding } from './signInWindow'

/** Everything between the sign-in page and the first screen; without an answer for a person who is still signed in. */
export async function completeSignIn(answer?: SignInAnswer, redirectUri = '') {
  const auth = useAuth()
  if (answer) await auth.authenticate({ ...answer, redirectUri })
  if (auth.interrupted && auth.interrupted !== usernameOf(auth.token ?? '')) {
    // Nothing that somebody else has left here outlives the page.
    location.reload()
    await new Promise(() => {})
  }
  await useApp().init()
  auth.resume()
  const user = useUser()
  if (user.data?.username) user.setUsername(user.data.username)
}

/** What the service has to say to the person, else that it wasn't there, or that signing in failed. */
export function signInFailureText(failure: DataValue): string {
  if (failure instanceof NoAnswer || !navigator.onLine) return UNREACHED
  const words = failure?.data?.friendlyMessage
  return words ? withSupportEnding(words) : constants.Strings.Messages.Login.UNEXPECTED_ERROR
}
