import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { forgetAhead } from '../api/readAhead'
import { AuthConfig } from '../auth/AuthConfig'
import { AuthHttpClient } from '../auth/AuthHttpClient'
import { lastSession, openEndSession } from '../auth/endSession'
import { expiryOf, heldTokens, inTurn, usernameOf } from '../auth/heldTokens'
import { JWT } from '../auth/JWT'
import { session } from '../auth/session'
import { signInRequest } from '../auth/signInRequest'
import { signOutChannel } from '../auth/signOutChannel'
import { TokenClient, type TokenInfo } from '../auth/TokenClient'
import { CookieStorage } from '../browser/storage'
import { deployment } from '../deployment'
import { clearMessages } from '../messages'
import { isPhoneShell } from '../phone/shell'

/** How often the token's expiry is looked at, in milliseconds. */
const CHECK_EVERY = 30_000
/** With so many seconds left the token is refreshed. */
const REFRESH_BELOW = 120
/** How long a sign-out waits for changes that are still being stored, in milliseconds. */
const PATIENCE = 3_000
/** Whose tab this is, over reloads, until they sign out. */
const TAB_PERSON = 'tabPerson'

/** A second call during the first gets the running one. */
function oneAtATime(run: () => Promise<void>) {
  let running: Promise<void> | null = null
  return () => (running ??= run().finally(() => (running = null)))
}

/** An ending that fails must not keep the others from being called, nor the person from signing out. */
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
  /** The sign-in has ended by itself: the login page says so. */
  const hasExpired = ref(false)
  /** Whose sign-in that was. Their screens wait for them behind the login page, as they were. */
  const interrupted = ref<string | null>(null)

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
      // The next try may be somebody else's.
      lastSession.expectEnd()
      const { refusal } = AuthHttpClient
      throw Object.assign(new Error('The authorization server refused the sign-in.'), { data: refusal })
    }
    await saveTokenInfo(answer.data)
    handleAuthenticateResponse(answer.data)
    startPollingForExpiration()
    signOutChannel.tell({ username: usernameOf(answer.data.access_token), has: 'signed in' })
    return answer.data
  }

  function handleAuthenticateResponse({ access_token }: TokenInfo) {
    const username = usernameOf(access_token)
    status.value = 'success'
    token.value = access_token
    CookieStorage.set('currentuser', username)
  }

  /**
   * Goes on with the sign-in of an earlier start, and answers whether there was one. Rejects when it has to be refreshed
   * and the authorization server can't be reached.
   */
  async function setTokenFromStorage() {
    const stored = await heldTokens.read()
    if (!stored) return false
    try {
      hold(stored.info, stored.expiresAt)
    } catch (error) {
      console.error(error)
      return false
    }
    try {
      if (secondsLeft() < REFRESH_BELOW) await renew()
    } catch (failure) {
      // The sign-in stays stored for another try.
      letGo()
      throw failure
    }
    if (!token.value) return false
    startPollingForExpiration()
    return true
  }

  function hold(info: TokenInfo, expires: number) {
    // A token that can't be read is none.
    sessionStorage.setItem(TAB_PERSON, usernameOf(info.access_token))
    expiresAt.value = expires
    token.value = info.access_token
    tokenInfo.value = info
    hasExpired.value = false
  }

  function letGo() {
    forgetAhead()
    token.value = null
    tokenInfo.value = null
    expiresAt.value = null
  }

  const secondsLeft = () => ((expiresAt.value ?? Infinity) - Date.now()) / 1000

  async function saveTokenInfo(info: TokenInfo) {
    const expires = expiryOf(info)
    hold(info, expires)
    await heldTokens.write(info, expires)
  }

  /** The login page comes once nothing is stored any more: until then, a new start would sign the person in again. */
  async function clearTokenData({ keepsStored = false } = {}) {
    // What is being refreshed meanwhile must not be stored.
    tokenInfo.value = null
    if (keepsStored) letGo()
    else await forgetStored().finally(letGo)
  }

  async function forgetStored() {
    CookieStorage.remove('currentuser')
    await heldTokens.remove()
  }

  function startPollingForExpiration() {
    if (pollIntervalId.value) return console.warn('Already polling')
    pollIntervalId.value = setInterval(() => {
      if (token.value && secondsLeft() <= REFRESH_BELOW) void refreshToken()
    }, CHECK_EVERY)
  }

  function stopPollingForExpiration() {
    if (!pollIntervalId.value) return console.warn('Not polling')
    clearInterval(pollIntervalId.value)
    pollIntervalId.value = null
  }

  /** One browser, one person: whether somebody else than this tab's has signed in since. What is stored is theirs. */
  async function isReplaced() {
    const username = interrupted.value ?? sessionStorage.getItem(TAB_PERSON)
    const stored = username ? await heldTokens.read() : null
    return stored !== null && stored.username !== username
  }

  /** In another tab, the person's session may have been refreshed already, or somebody else may have signed in. */
  async function followOtherTabs() {
    // Signed out meanwhile, this tab has nothing left to end.
    if (!tokenInfo.value) return
    if (await isReplaced()) return expire()
    const stored = await heldTokens.read()
    if (!stored || !tokenInfo.value) return
    const [held, newer] = [tokenInfo.value, stored.info].map(({ access_token }) => new JWT(access_token).payload)
    if (newer.exp > held.exp) hold(stored.info, stored.expiresAt)
  }

  /** Signs out when the server refuses, or gives nothing to refresh with. Rejects when it can't be reached. */
  const renew = oneAtATime(() =>
    inTurn(async () => {
      const old = token.value
      await followOtherTabs()
      const { value: held } = tokenInfo
      // The other tab's token may have run out, too.
      if (!held || (token.value !== old && secondsLeft() > 0)) return
      if (!held.refresh_token) {
        if (secondsLeft() < 1) await expire()
        return
      }

      refreshingToken.value = true
      try {
        const answer = await TokenClient.refresh(held.refresh_token)
        // An answer that comes after the sign-out, or after the next sign-in, must not sign the person in again.
        await followOtherTabs()
        if (tokenInfo.value !== held) return
        if (answer) await saveTokenInfo({ ...held, expires_in: undefined, ...answer.data })
        else await expire()
      } finally {
        refreshingToken.value = false
      }
    }),
  )

  async function expire() {
    hasExpired.value = true
    await logout().catch(console.error)
  }

  /** The person whose screens were waiting has signed in again. */
  const resume = () => (interrupted.value = null)

  const refreshToken = () => renew().catch(console.error)

  async function renewToken(refused: string) {
    // What is still being stored at the end must not wait for that end.
    if (hasExpired.value) return null
    if (token.value === refused) {
      // The token has run out, whatever this device reckons.
      expiresAt.value = Date.now()
      await renew()
    }
    // Meanwhile somebody else may have signed in.
    const { value: renewed } = token
    return renewed && renewed !== refused && usernameOf(renewed) === usernameOf(refused) ? renewed : null
  }

  /** Ends the sign-in on this device, at once but for what is still being stored. */
  const leave = oneAtATime(async () => {
    // While an earlier sign-in is being gone on with, there are no screens yet.
    const hasScreens = Boolean(pollIntervalId.value)
    stopPollingForExpiration()
    clearMessages()
    const impatience = new Promise((resolve) => setTimeout(resolve, PATIENCE))
    await Promise.race([Promise.all(endings.map(finish)), impatience])
    // Found out before the login page shows, which would go on with what is still stored of this person.
    const keepsStored = await isReplaced()
    if (hasExpired.value && hasScreens && token.value) interrupted.value = usernameOf(token.value)
    for (const forget of afterwards) forget()
    status.value = 'loading'
    const username = token.value && usernameOf(token.value)
    // Nobody who is just told that their sign-in has ended wants to be asked whether to end it.
    await giveUpTokens({ endsSession: !hasExpired.value, keepsStored })
    if (hasExpired.value) return
    sessionStorage.removeItem(TAB_PERSON)
    if (username) signOutChannel.tell({ username, has: 'signed out' })
  })

  /** Always signs out on this device; rejects afterwards when the authorization server could not be told. */
  async function logout() {
    await leave()
    await revoked
  }

  let revoked: Promise<unknown> = Promise.resolve()
  const whenRevoked = () => revoked

  /**
   * Forgets the tokens, and begins to revoke them at the authorization server. The session there ends in a window of its
   * own, unless the next person is already signing in.
   */
  async function giveUpTokens({ endsSession = true, keepsStored = false } = {}) {
    // After a restart they may be stored without being held. What is to stay stored is another person's.
    const tokens = tokenInfo.value ?? (keepsStored ? null : (await heldTokens.read())?.info)
    await clearTokenData({ keepsStored })
    if (!tokens) return console.info('No token')

    const platform = isPhoneShell() ? 'device' : 'browser'
    if (!endsSession) lastSession.expectEnd()
    else openEndSession(tokens.id_token, AuthConfig.getRedirectUri(platform, '#/sign-out'))
    const texts = [tokens.access_token, tokens.refresh_token].filter((text) => text !== undefined)
    revoked = Promise.all(texts.map(revokeToken))
    // Whoever waits for it hears of a failure.
    revoked.catch(() => {})
  }

  async function performLogoutRequests() {
    await giveUpTokens()
    await revoked
  }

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

  signOutChannel.listen(({ username, has }) => {
    if (!token.value) return
    const isOurs = usernameOf(token.value) === username
    if (isOurs === (has === 'signed out')) void expire()
  })
  session.accessToken = () => token.value
  session.renewToken = renewToken

  return {
    authUrl,
    status,
    token,
    tokenInfo,
    expiresAt,
    refreshingToken,
    pollIntervalId,
    hasExpired,
    interrupted,
    isAuthenticated,
    atSignOut,
    afterSignOut,
    authenticate,
    handleAuthenticateResponse,
    setTokenFromStorage,
    isReplaced,
    startPollingForExpiration,
    stopPollingForExpiration,
    refreshToken,
    resume,
    leave,
    whenRevoked,
    logout,
    performLogoutRequests,
    giveUpTokens,
    clearTokenData,
    revokeToken,
    endSession: openEndSession,
    getAuthUrl,
    setAuthUrl,
    // For others, as all of `offered/`.
    authStatus,
  }
})
