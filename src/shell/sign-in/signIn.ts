import { ref } from 'vue'
import { AuthConfig } from '../../core/auth/AuthConfig'
import { AuthHttpClient } from '../../core/auth/AuthHttpClient'
import { hasUnendedSession } from '../../core/auth/endSession'
import { signInRequest } from '../../core/auth/signInRequest'
import { CookieStorage } from '../../core/browser/storage'
import { constants } from '../../core/constants'
import { SecretStore } from '../../core/phone/secretStore'
import { useAuth } from '../../core/stores/auth'
import { useDevice } from '../../core/stores/device'
import { useUser } from '../../core/stores/user'
import { completeSignIn, signInFailureText } from './completeSignIn'
import { openSignInWindow, type SignInAnswer } from './signInWindow'

/** The sign-in of the login page; `goOn` leads to the page that the person wanted. */
export function useSignIn(goOn: () => Promise<unknown>) {
  const auth = useAuth()
  const device = useDevice()
  const platform = device.isDesktop ? 'browser' : 'device'

  // Whoever was signed in here most likely still is. Everybody else gets the button at once.
  const authenticating = ref(Boolean(CookieStorage.get('currentuser')))
  const performingAuthenticationRequests = ref(false)
  const loginException = ref<string | false>(false)
  const cancelled = ref(false)

  /** While the page finds out whether somebody is signed in. */
  let beginning: Promise<void> | undefined
  let address = ''
  let oldTokens: string | null = null
  let closeWindow = () => {}

  /** Works out beforehand what the button needs: a window that opens some time after the press is blocked. */
  async function prepare() {
    const query = [...AuthConfig.getAuthQuery(platform), ...(await signInRequest.create())]
    address = `${AuthHttpClient.getBaseUrl()}/connect/authorize?${query.join('&')}`
    oldTokens = await SecretStore.get('tokenInfo')
  }

  /** Signs in without a question when that is possible; `failureReason` is what an earlier try ended with. */
  const beginAuthentication = (failureReason?: string) =>
    (beginning = begin(failureReason).finally(() => (beginning = undefined)))

  async function begin(failureReason?: string) {
    loginException.value = failureReason ?? false
    if (await continueStoredSignIn()) return
    try {
      await prepare()
    } catch (failure) {
      // A browser may refuse to store what the sign-in needs.
      showFailure(failure)
    }
    authenticating.value = false
    if (!address) return
    if (!device.isDesktop && CookieStorage.get('currentuser')) await launchAuthenticationWindow()
  }

  async function continueStoredSignIn() {
    const expiresAt = Number(await SecretStore.get('tokenInfoExpiresAt'))
    if (expiresAt <= Date.now()) return false
    authenticating.value = true
    return (await auth.setTokenFromStorage()) && (await authenticate())
  }

  async function handleAuthenticationLauncher() {
    if (beginning) await beginning
    if (authenticating.value) return
    if (!address) return beginAuthentication()
    loginException.value = false
    authenticating.value = true
    if (!oldTokens && !hasUnendedSession()) return launchAuthenticationWindow()
    if (device.isDesktop) return launchAuthenticationWindow(endLastSignIn)
    await endLastSignIn()
    await launchAuthenticationWindow()
  }

  async function endLastSignIn() {
    // Other tokens than the ones found before are those of another tab, which has signed in since.
    const areOurs = auth.isAuthenticated || (oldTokens && oldTokens === (await SecretStore.get('tokenInfo')))
    // The device forgets the tokens even when the authorization server can't be told.
    if (areOurs) await auth.performLogoutRequests(device.isDesktop).catch(console.error)
    useUser().clearUserData()
    oldTokens = null
  }

  async function launchAuthenticationWindow(endFirst?: typeof endLastSignIn) {
    authenticating.value = true
    cancelled.value = false
    CookieStorage.remove('currentuser')
    fetchScreens()

    const signInWindow = openSignInWindow(address, endFirst)
    closeWindow = signInWindow.cancel
    const { answer, problem } = await signInWindow.outcome
    if (answer?.code) {
      if (await authenticate(answer)) return
      await prepare()
    } else if (problem) {
      loginException.value = problem
    } else if (answer && answer.error !== 'access_denied') {
      loginException.value = constants.Strings.Messages.Login.UNEXPECTED_ERROR
    } else {
      cancelled.value = true
    }
    authenticating.value = false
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
    cancelled,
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
