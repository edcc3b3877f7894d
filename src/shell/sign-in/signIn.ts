import { computed, ref } from 'vue'
import { AuthConfig } from '../../core/auth/AuthConfig'
import { AuthHttpClient } from '../../core/auth/AuthHttpClient'
import { lastSession } from '../../core/auth/endSession'
import type { SignInAnswer } from '../../core/auth/signInChannel'
import { signInRequest, type SignInRequest } from '../../core/auth/signInRequest'
import { windowFeatures } from '../../core/auth/windowFeatures'
import { CookieStorage } from '../../core/browser/storage'
import { constants } from '../../core/constants'
import { uuid4 } from '../../core/ids'
import { SecretStore } from '../../core/phone/secretStore'
import { isPhoneShell } from '../../core/phone/shell'
import { openWindow } from '../../core/phone/windows'
import { useAuth } from '../../core/stores/auth'
import { useUser } from '../../core/stores/user'
import { completeSignIn, signInFailureText } from './completeSignIn'
import { openSignInWindow } from './signInWindow'

/** The sign-in of the login page; `goOn` leads to the page that the person wanted. */
export function useSignIn(goOn: () => Promise<unknown>) {
  const auth = useAuth()
  const platform = isPhoneShell() ? 'device' : 'browser'

  // Whoever was signed in here most likely still is. Everybody else gets the button at once.
  const authenticating = ref(Boolean(CookieStorage.get('currentuser')))
  const performingAuthenticationRequests = ref(false)
  const loginException = ref<string | false>(false)
  /** What the page says beside the button, while nothing has gone wrong. */
  const notice = ref('')

  /** While the page finds out whether somebody is signed in. */
  let beginning: Promise<void> | undefined
  let request: SignInRequest | undefined
  const oldTokens = ref<string | null>(null)
  /** What has failed is the start, not the sign-in, which the next try goes on with. */
  const canTryAgain = computed(() => Boolean(loginException.value && oldTokens.value))
  let closeWindow = () => {}

  /** Works out beforehand what the button needs: a window that opens some time after the press is blocked. */
  async function prepare() {
    try {
      request = await signInRequest.create()
      oldTokens.value = await readOwnTokens()
    } catch (failure) {
      // The next press tries once more.
      showFailure(failure)
    }
  }

  /** Other tokens than those that this page holds, or has tried, are of another tab, which has signed in since. */
  async function readOwnTokens() {
    const stored = await SecretStore.get('tokenInfo')
    return auth.isAuthenticated || stored === oldTokens.value ? stored : null
  }

  /** Signs in without a question when that is possible; `failureReason` is what an earlier try ended with. */
  const beginAuthentication = (failureReason?: string) =>
    (beginning ??= begin(failureReason).finally(() => (beginning = undefined)))

  async function begin(failureReason?: string) {
    loginException.value = failureReason ?? false
    if (await continueStoredSignIn()) return
    await prepare()
    authenticating.value = false
    const waiting = auth.interrupted
      ? ' Your screens wait as you left them, until this page is reloaded or somebody else logs in here.'
      : ''
    if (auth.hasExpired || waiting) notice.value = `Your sign-in has ended. Please log in again.${waiting}`
    // A window would cover the reason of a failure.
    if (loginException.value) return
    if (request && isPhoneShell() && CookieStorage.get('currentuser')) await launchAuthenticationWindow(request)
  }

  async function continueStoredSignIn() {
    try {
      // What somebody else has left here goes on waiting for them.
      const stored = await SecretStore.get('tokenInfo')
      if (!stored || (await auth.isReplaced())) return false
      oldTokens.value = stored
      authenticating.value = true
      return (await auth.setTokenFromStorage()) && (await authenticate())
    } catch (failure) {
      showFailure(failure)
      return false
    }
  }

  async function handleAuthenticationLauncher() {
    const name = uuid4()
    if (beginning) {
      // Some browsers block a window that opens later than the press.
      const early = isPhoneShell() ? null : openWindow('', name, windowFeatures())
      await beginning
      if (!request || authenticating.value) early?.close()
    }
    if (authenticating.value) return
    if (!request) return beginAuthentication()
    loginException.value = false
    await launchAuthenticationWindow(request, name)
  }

  /** Ends the sign-in that is still stored here, but could not be gone on with. */
  async function endLastSignIn() {
    if (await readOwnTokens()) await auth.giveUpTokens({ endsSession: false })
    useUser().clearUserData()
  }

  /** "prompt=login" asks who is there, whatever the authorization server remembers. */
  function authorizationPage({ query }: SignInRequest) {
    const parts = [...AuthConfig.getAuthQuery(platform), ...query, ...(lastSession.mayGoOn() ? ['prompt=login'] : [])]
    return `${AuthHttpClient.getBaseUrl()}/connect/authorize?${parts.join('&')}`
  }

  async function launchAuthenticationWindow(asked: SignInRequest, name = uuid4()) {
    authenticating.value = true
    notice.value = ''
    CookieStorage.remove('currentuser')
    fetchScreens()
    try {
      const { answer, problem } = await askServer(asked, name)
      if (answer?.code) {
        if (await authenticate(answer)) return
      } else if (problem) {
        loginException.value = problem
      } else if (answer && answer.error !== 'access_denied') {
        loginException.value = constants.Strings.Messages.Login.UNEXPECTED_ERROR
      } else {
        notice.value = 'Sign in was cancelled.'
      }
    } catch (failure) {
      // A browser may refuse to store what the sign-in needs, or to open such an address.
      showFailure(failure)
    }
    // An answer is good for one request.
    await prepare()
    authenticating.value = false
  }

  async function askServer(asked: SignInRequest, name: string) {
    asked.open()
    if (oldTokens.value) lastSession.expectEnd()
    const signInWindow = openSignInWindow(authorizationPage(asked), asked.state, name)
    closeWindow = signInWindow.cancel

    const ended = oldTokens.value && endLastSignIn()
    const outcome = await signInWindow.outcome
    await ended
    return outcome
  }

  async function authenticate(answer?: SignInAnswer) {
    performingAuthenticationRequests.value = true
    fetchScreens()
    try {
      await completeSignIn(answer, AuthConfig.getRedirectUri(platform))
      await goOn()
      return true
    } catch (failure) {
      showFailure(failure)
      return false
    } finally {
      performingAuthenticationRequests.value = false
    }
  }

  function showFailure(failure: unknown) {
    console.error(failure)
    loginException.value = signInFailureText(failure)
  }

  return {
    authenticating,
    performingAuthenticationRequests,
    loginException,
    notice,
    canTryAgain,
    prepare,
    beginAuthentication,
    handleAuthenticationLauncher,
    cancelAuthentication: () => closeWindow(),
  }
}

/** So that lists and records are there once the person is. Whoever shows them reports a failure. */
function fetchScreens() {
  import('../MainLayout.vue').then(() => import('../../screens/details/ContentDetails.vue')).catch(() => {})
}
