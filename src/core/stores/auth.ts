import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { AuthConfig } from '../auth/AuthConfig'
import { AuthHttpClient } from '../auth/AuthHttpClient'
import { openEndSession } from '../auth/endSession'
import { JWT } from '../auth/JWT'
import { session } from '../auth/session'
import { signInRequest } from '../auth/signInRequest'
import { TokenClient, type TokenInfo } from '../auth/TokenClient'
import { CookieStorage } from '../browser/storage'
import { clearMessages } from '../messages'
import { SecretStore } from '../phone/secretStore'
import { deployment } from '../deployment'
import { useDevice } from './device'

/** How often the token's expiry is looked at, in milliseconds. */
const CHECK_EVERY = 30_000
/** With so many seconds left the token is refreshed. */
const REFRESH_BELOW = 120
/** How long a sign-out waits for changes that are still being stored, in milliseconds. */
const PATIENCE = 3_000

/** A second call during the first gets the running one. */
function oneAtATime<Arguments extends unknown[]>(run: (...given: Arguments) => Promise<void>) {
  let running: Promise<void> | null = null
  return (...given: Arguments) => (running ??= run(...given).finally(() => (running = null)))
}

/**
 * One tab after the other: a refresh token may be good for one use, so the second tab has to find what the first one
 * got for it.
 */
function inTurn(run: () => Promise<void>) {
  // Missing on plain http outside localhost.
  return navigator.locks ? navigator.locks.request('tokenInfo', run) : run()
}

async function readStoredTokens(): Promise<TokenInfo | null> {
  const text = await SecretStore.get('tokenInfo')
  try {
    return text && JSON.parse(text)
  } catch {
    // The parser's own words would quote the tokens.
    console.error('The stored sign-in is not readable.')
    return null
  }
}

/** One that fails must not keep the others from being called, nor the person from signing out. */
async function finish(end: () => unknown) {
  try {
    await end()
  } catch (failure) {
    console.error(failure)
  }
}

/** The signed-in person's tokens. To hold one is what "signed in" means for the whole client. */
export const useAuth = defineStore('auth', () => {
  const authUrl = ref(AuthHttpClient.getBaseUrl())
  const status = ref<'loading' | 'success'>('loading')
  const token = ref<string | null>(null)
  const tokenInfo = shallowRef<TokenInfo | null>(null)
  /** Milliseconds since 1970. */
  const expiresAt = ref<number | null>(null)
  const refreshingToken = ref(false)
  const pollIntervalId = ref<ReturnType<typeof setInterval> | null>(null)

  const endings: (() => unknown)[] = []
  /**
   * For whatever reads again and again for the person, or keeps something of them: says how that ends with the sign-out.
   * What is still to be stored may be sent then, as the token is valid until it has been, or for three seconds.
   */
  function atSignOut(end: () => unknown) {
    endings.push(end)
  }

  const afterwards: (() => void)[] = []
  /** For what the endings still need: who the person is. */
  function afterSignOut(forget: () => void) {
    afterwards.push(forget)
  }

  const authStatus = computed(() => status.value)
  const isAuthenticated = computed(() => token.value !== null)

  /** Takes what the authorization server sent the person back with, if this client asked for it. */
  async function authenticate({ code, scope = '', state, redirectUri }: Record<string, string>): Promise<TokenInfo> {
    status.value = 'loading'
    const request = signInRequest.take(state)
    if (!request) throw new Error('Nobody here asked for this sign-in.')

    const answer = await TokenClient.authenticate(code, scope, redirectUri, request.verifier)
    if (!answer) {
      const { refusal } = AuthHttpClient
      throw Object.assign(new Error('The authorization server refused the sign-in.'), { data: refusal })
    }
    await saveTokenInfo(answer.data)
    handleAuthenticateResponse(answer.data)
    startPollingForExpiration()
    return answer.data
  }

  function handleAuthenticateResponse({ access_token }: TokenInfo) {
    const username: string = new JWT(access_token).payload.username.toLowerCase()
    status.value = 'success'
    token.value = access_token
    CookieStorage.set('currentuser', username)
  }

  /** Goes on with the sign-in of an earlier start, and answers whether there was one. */
  async function setTokenFromStorage() {
    if (Date.now() > Number(await SecretStore.get('tokenInfoExpiresAt'))) return false
    try {
      const stored = await readStoredTokens()
      if (!stored) return false
      await saveTokenInfo(stored)
      startPollingForExpiration()
      return true
    } catch (error) {
      console.error(error)
      return false
    }
  }

  function holdTokenInfo(info: TokenInfo) {
    expiresAt.value = JWT.getExpiration(info.access_token) * 1000
    token.value = info.access_token
    tokenInfo.value = info
  }

  async function saveTokenInfo(info: TokenInfo) {
    holdTokenInfo(info)
    await Promise.all([
      SecretStore.set('tokenInfo', JSON.stringify(info)),
      SecretStore.set('tokenInfoExpiresAt', String(expiresAt.value)),
    ]).catch((error) => console.error('This sign-in will not outlast the page.', error))
  }

  async function clearTokenData() {
    token.value = null
    tokenInfo.value = null
    expiresAt.value = null
    await Promise.all([SecretStore.remove('tokenInfo'), SecretStore.remove('tokenInfoExpiresAt')])
  }

  function startPollingForExpiration() {
    if (pollIntervalId.value) return console.warn('Already polling')
    pollIntervalId.value = setInterval(() => void inTurn(checkExpiration).catch(console.error), CHECK_EVERY)
  }

  function stopPollingForExpiration() {
    if (!pollIntervalId.value) return console.warn('Not polling')
    clearInterval(pollIntervalId.value)
    pollIntervalId.value = null
  }

  async function checkExpiration() {
    const checked = token.value
    const secondsLeft = ((expiresAt.value ?? Infinity) - Date.now()) / 1000
    if (!checked || secondsLeft > REFRESH_BELOW) return

    await takeNewerTokens()
    if (token.value !== checked) return
    if (secondsLeft < 1) {
      stopPollingForExpiration()
      await logout()
    } else if (!refreshingToken.value) {
      await refreshToken()
    }
  }

  /** Another tab may have refreshed this person's session already. */
  async function takeNewerTokens() {
    const stored = await readStoredTokens()
    if (!stored || !token.value) return
    const [held, newer] = [token.value, stored.access_token].map((text) => new JWT(text).payload)
    if (newer.username === held.username && newer.exp > held.exp) holdTokenInfo(stored)
  }

  async function refreshToken() {
    const held = tokenInfo.value
    if (!held) return
    refreshingToken.value = true
    try {
      const answer = await TokenClient.refresh(held.refresh_token)
      // An answer that comes after the sign-out must not sign the person in again.
      if (tokenInfo.value !== held) return
      if (!answer) throw new Error('The authorization server refused to refresh the session.')
      await saveTokenInfo({ refresh_token: held.refresh_token, id_token: held.id_token, ...answer.data })
    } catch (error) {
      console.error(error)
    } finally {
      refreshingToken.value = false
    }
  }

  /** Always signs out on this device; rejects afterwards when the authorization server could not be told. */
  const logout = oneAtATime(async () => {
    stopPollingForExpiration()
    clearMessages()
    try {
      const impatience = new Promise((resolve) => setTimeout(resolve, PATIENCE))
      await Promise.race([Promise.all(endings.map(finish)), impatience])
      await performLogoutRequests()
    } finally {
      for (const forget of afterwards) forget()
      status.value = 'loading'
      CookieStorage.remove('currentuser')
    }
  })

  /** The session's end at the authorization server can wait for a window that the caller has. */
  const performLogoutRequests = oneAtATime(async (endSessionWaits?: boolean) => {
    // After a restart they may be stored without being held.
    const tokens = tokenInfo.value ?? (await readStoredTokens())
    if (!tokens) {
      console.info('No token')
      return clearTokenData()
    }
    try {
      await Promise.all([revokeToken(tokens.access_token), revokeToken(tokens.refresh_token)])
    } finally {
      // Without the end of the session there, the next person on this device would be signed in as this one.
      const platform = useDevice().isDesktop ? 'browser' : 'device'
      await clearTokenData().finally(() =>
        openEndSession(tokens.id_token, AuthConfig.getRedirectUri(platform, '#/sign-out'), endSessionWaits),
      )
    }
  })

  async function revokeToken(text: string) {
    return (await TokenClient.revokeToken(deployment.clientId, text))?.data
  }

  /** Applies the address that the person has chosen on this device, if any. */
  async function getAuthUrl() {
    const address = CookieStorage.get('AuthBaseUrl')
    if (address) setAuthUrl(address)
    return address
  }

  function setAuthUrl(address: string) {
    CookieStorage.set('AuthBaseUrl', address)
    authUrl.value = address
    TokenClient.setBaseUrl(address)
  }

  session.accessToken = () => token.value
  session.signOut = logout

  return {
    authUrl,
    status,
    token,
    tokenInfo,
    expiresAt,
    refreshingToken,
    pollIntervalId,
    authStatus,
    isAuthenticated,
    atSignOut,
    afterSignOut,
    authenticate,
    handleAuthenticateResponse,
    setTokenFromStorage,
    startPollingForExpiration,
    stopPollingForExpiration,
    refreshToken,
    logout,
    performLogoutRequests,
    clearTokenData,
    revokeToken,
    endSession: openEndSession,
    getAuthUrl,
    setAuthUrl,
  }
})
