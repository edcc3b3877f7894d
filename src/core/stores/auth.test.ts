/*
 * Follows a sign-in through its whole life: the exchange of the code, restoring from storage,
 * refreshing, and the ways in which it ends here, at the server or in another tab. `secrets`
 * stands in for the device's secret storage, and `authorizationServer` answers requests under
 * "connect/" and records them, so tests can check what is stored against what was sent. Time is
 * faked, so that the regular look at the token can be driven in steps of 30 seconds. Many tests
 * let something happen between a request and its answer, since a late answer must not bring back a
 * sign-in that has ended or overwrite somebody else's.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiHttpClient } from '../api/ApiHttpClient'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { readAhead, takeOrSend } from '../api/readAhead'
import { serve } from '../api/server.fixture'
import { lastSession } from '../auth/endSession'
import { signInRequest } from '../auth/signInRequest'
import { toBase64Url } from '../browser/base64'
import { messages, toasts } from '../messages'
import { SecretStore } from '../phone/secretStore'
import { openWindow } from '../phone/windows'
import { useAuth } from './auth'
import { useCards } from './cards'
import { useDashboards } from './dashboards'
import { useNotifications } from './notifications'
import { useTimeClock } from './timeClock'
import { useUser } from './user'

vi.mock('../phone/windows')

/**
 * Base64url of the claims as JSON, as the parts of a token are written.
 */
const encode = (claims: object) => toBase64Url(new TextEncoder().encode(JSON.stringify(claims)))

/**
 * A token in three parts, of which the middle one bears the claims; `exp` is in seconds, unlike
 * `Date.now()`. A negative number of seconds makes one that has already run out.
 */
function tokens(secondsLeft: number, username: string | undefined = 'JSmith') {
  const exp = Date.now() / 1000 + secondsLeft
  return { access_token: `${encode({})}.${encode({ exp, username })}.s`, refresh_token: 'refresh', id_token: 'id' }
}

const secrets = new Map<string, string>()
/**
 * Holds requests to the authorization server alone; those to the service are answered before they
 * would be recorded.
 */
let requests: { path: string; form: URLSearchParams }[]

interface Answer {
  status: number
  data?: unknown
}

/** The authorization server, which answers by path. The service itself knows nobody. */
function authorizationServer(answers: Record<string, () => Answer | Promise<Answer>>) {
  serve(async ({ url, body }) => {
    const [, path] = /\/(connect\/.*)/.exec(url) ?? []
    // The service refuses everything with 401, which is what sets off a refresh in the test with
    // many requests.
    if (!path) return { status: 401 }
    requests.push({ path, form: new URLSearchParams(body) })
    // Paths without an answer of their own succeed with an empty body, so a test names just the
    // ones it cares about.
    const { status, data } = (await answers[path]?.()) ?? { status: 200 }
    return { status, body: JSON.stringify(data) }
  })
}

const paths = () => requests.map(({ path }) => path)

/**
 * Writes what a sign-in leaves on the device: the tokens, and apart from them the time at which
 * they run out, in milliseconds. Tests also use it to play another tab.
 */
function store(info: object, secondsLeft: number) {
  secrets.set('tokenInfo', JSON.stringify(info))
  secrets.set('tokenInfoExpiresAt', String(Date.now() + secondsLeft * 1000))
}

/**
 * Signs in by way of storage, as after a restart, and so leaves no request in the list.
 */
async function signIn(secondsLeft = 600) {
  store(tokens(secondsLeft), secondsLeft)
  expect(await useAuth().setTokenFromStorage()).toBe(true)
}

beforeEach(() => {
  vi.useFakeTimers()
  for (const method of ['error', 'warn', 'info'] as const) vi.spyOn(console, method).mockReturnValue()
  secrets.clear()
  localStorage.clear()
  sessionStorage.clear()
  requests = []
  vi.spyOn(SecretStore, 'get').mockImplementation(async (key) => secrets.get(key) ?? null)
  vi.spyOn(SecretStore, 'set').mockImplementation(async (key, text) => void secrets.set(key, text))
  vi.spyOn(SecretStore, 'remove').mockImplementation(async (key) => void secrets.delete(key))
  // The mocked module is shared by the tests of the file, so calls and answers of one would
  // otherwise show up in the next, where openings are counted.
  vi.mocked(openWindow).mockReset()
  authorizationServer({})
  setActivePinia(createPinia())
})

it('signs in with an answer that was asked for here, once', async () => {
  const info = tokens(600)
  authorizationServer({ 'connect/token': () => ({ status: 200, data: info }) })
  const request = await signInRequest.create()
  request.open()
  // The code contains "&", "+" and "%3D", which would arrive changed if it were put into the form
  // without encoding.
  const answer = { code: 'a&b+c%3D', scope: 'x y', state: request.state, redirectUri: 'https://host/#/auth' }

  // An answer with a foreign state is turned down before anything is sent, and it doesn't use up
  // the request: the right answer still works afterwards.
  await expect(useAuth().authenticate({ ...answer, state: 'foreign' })).rejects.toThrow()
  expect(requests).toEqual([])

  await useAuth().authenticate(answer)
  // The verifier has 43 characters, the length of 32 bytes in base64url without padding.
  expect(Object.fromEntries(requests[0].form)).toEqual({
    grant_type: 'authorization_code',
    client_id: 'Vantrel7Mobile',
    redirect_uri: 'https://host/#/auth',
    scope: 'x y',
    code: 'a&b+c%3D',
    code_verifier: expect.stringMatching(/^[\w-]{43}$/),
  })
  expect(useAuth()).toMatchObject({ isAuthenticated: true, authStatus: 'success' })
  // The token says "JSmith"; the name is kept in lower case, so that spelling doesn't make two
  // people of one.
  expect(localStorage.getItem('currentuser')).toBe('jsmith')
  expect(JSON.parse(secrets.get('tokenInfo') ?? '')).toEqual(info)

  // The same answer again: its state has been used up by the first sign-in.
  await expect(useAuth().authenticate(answer)).rejects.toThrow()
})

it('fails with the words of the server when the code is refused', async () => {
  const words = { friendlyMessage: 'Your account is locked.' }
  authorizationServer({ 'connect/token': () => ({ status: 400, data: words }) })
  const request = await signInRequest.create()
  request.open()
  const answer = { code: 'c', scope: 's', state: request.state, redirectUri: 'https://host/#/auth' }
  // The server's body has to reach the caller as `data`, since it holds the words for the person.
  await expect(useAuth().authenticate(answer)).rejects.toMatchObject({ data: words })
  expect(useAuth().isAuthenticated).toBe(false)
  // Else the server would go on with the same account for ever.
  expect(lastSession.mayGoOn()).toBe(true)
})

it.each([
  ['an expired sign-in that nothing can refresh', () => ({ ...tokens(-60), refresh_token: undefined }), -60],
  ['none', () => null, 60],
  ['a broken token', () => ({ access_token: 'x' }), 60],
])('does not restore %s', async (_case, info, secondsLeft) => {
  // `JSON.stringify` drops a `refresh_token` that is undefined, so in the first case none is
  // stored. The other two have 60 seconds left and fail for their content, not for their age.
  secrets.set('tokenInfo', JSON.stringify(info()))
  secrets.set('tokenInfoExpiresAt', String(Date.now() + secondsLeft * 1000))
  // Resolves to false instead of rejecting: having no usable sign-in is an ordinary outcome here.
  expect(await useAuth().setTokenFromStorage()).toBe(false)
  expect(useAuth().token).toBeNull()
})

it('refreshes the token in its last two minutes and keeps what the answer leaves out', async () => {
  // Of 155 seconds, 125 are left at the first look after 30 seconds, which is still more than two
  // minutes; at the second look 95 are left, and the refresh goes out.
  await signIn(155)
  const { access_token } = tokens(1000)
  authorizationServer({ 'connect/token': () => ({ status: 200, data: { access_token } }) })

  await vi.advanceTimersByTimeAsync(30_000)
  expect(requests).toEqual([])
  await vi.advanceTimersByTimeAsync(30_000)
  expect(requests).toHaveLength(1)
  // The answer brought an access token alone. Losing the refresh token here would make this
  // refresh the last one.
  expect(useAuth().tokenInfo).toEqual({ access_token, refresh_token: 'refresh', id_token: 'id' })
})

it('takes the tokens that another tab has refreshed, and refreshes them when they have run out, too', async () => {
  // After 30 seconds 110 are left, so a refresh would be due; the newer tokens in storage make it
  // needless.
  await signIn(140)
  const newer = tokens(1000)
  store(newer, 1000)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(requests).toEqual([])
  expect(useAuth().token).toBe(newer.access_token)

  const newest = tokens(3000)
  authorizationServer({ 'connect/token': () => ({ status: 200, data: newest }) })
  // Now the stored tokens have run out as well. The refresh must go out with their refresh token,
  // "theirs", and not with the one held in memory.
  store({ ...tokens(2000), refresh_token: 'theirs' }, -1)
  await useAuth().refreshToken()
  expect(requests.map(({ form }) => form.get('refresh_token'))).toEqual(['theirs'])
  expect(useAuth().token).toBe(newest.access_token)
})

it('never stores a refreshed sign-in over that of somebody who has signed in meanwhile', async () => {
  await signIn()
  const next = tokens(600, 'other')
  authorizationServer({
    'connect/token': () => {
      // Another person signs in while the server is still working on the refresh, so storage
      // changes between the request and its answer.
      store(next, 600)
      return { status: 200, data: tokens(1000) }
    },
  })
  await useAuth().refreshToken()
  // The sign-in here ends and `interrupted` names whose it was; the other person's tokens stay as
  // they were stored.
  expect(useAuth()).toMatchObject({ isAuthenticated: false, interrupted: 'jsmith' })
  expect(JSON.parse(secrets.get('tokenInfo') ?? '')).toEqual(next)
})

it('leaves alone who has signed in elsewhere when a refresh is answered after that has ended this sign-in', async () => {
  await signIn()
  let answer = () => {}
  const waiting = new Promise<void>((resolve) => (answer = resolve))
  authorizationServer({ 'connect/token': () => waiting.then(() => ({ status: 200, data: tokens(1000) })) })
  const refresh = useAuth().refreshToken()
  // Passes no time, but lets waiting promises go on, so that the refresh is under way before the
  // other person's tokens are stored.
  await vi.advanceTimersByTimeAsync(0)
  const next = tokens(600, 'other')
  store(next, 600)
  // The same mark that a refused refresh leaves.
  useAuth().hasExpired = true
  await useAuth().logout()

  answer()
  await refresh
  // Neither the sign-out nor the late answer may revoke or replace the tokens of the person who is
  // signed in now.
  expect(requests.map(({ form }) => form.get('token'))).not.toContain(next.access_token)
  expect(JSON.parse(secrets.get('tokenInfo') ?? '')).toEqual(next)
})

it('outlives a token that has run out, until its refresh is refused', async () => {
  // Half a second is left at the first look and none at the second. Both meet a failing server,
  // which says nothing about the sign-in itself, so it goes on.
  await signIn(30.5)
  authorizationServer({ 'connect/token': () => ({ status: 500 }) })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(useAuth().isAuthenticated).toBe(true)

  authorizationServer({ 'connect/token': () => ({ status: 400 }) })
  // A 400, on the other hand, is a refusal: the next look ends the sign-in and stops the polling.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(useAuth()).toMatchObject({ isAuthenticated: false, hasExpired: true, pollIntervalId: null })
})

it('goes on after a restart with a token that has run out, and loses nothing while the server is away', async () => {
  secrets.set('tokenInfo', JSON.stringify(tokens(-7200)))
  secrets.set('tokenInfoExpiresAt', String(Date.now() - 7_200_000))
  authorizationServer({ 'connect/token': () => ({ status: 503 }) })
  // Rejects instead of resolving to false, so that a server out of reach can be told from having
  // no sign-in. The stored tokens remain, and the next attempt succeeds with them.
  await expect(useAuth().setTokenFromStorage()).rejects.toMatchObject({ status: 503 })
  expect(useAuth().isAuthenticated).toBe(false)

  authorizationServer({ 'connect/token': () => ({ status: 200, data: tokens(3600) }) })
  expect(await useAuth().setTokenFromStorage()).toBe(true)
})

it.each([-300, 300])('counts the life of a token from its arrival, with a clock %i seconds off', async (offset) => {
  // The server's clock is off by `offset`. At -300 the token would seem to have run out 100
  // seconds ago, at 300 it would seem to last 500 seconds; `exp` less `iat` gives 200 in both
  // cases.
  const now = Date.now() / 1000 + offset
  const claims = { username: 'jsmith', iat: now, exp: now + 200 }
  const info = { ...tokens(0), access_token: `${encode({})}.${encode(claims)}.s` }
  await signIn(60)
  authorizationServer({ 'connect/token': () => ({ status: 200, data: info }) })
  await vi.advanceTimersByTimeAsync(30_000)
  // A precision of -3 allows for a difference of less than 500 milliseconds.
  expect(useAuth().expiresAt).toBeCloseTo(Date.now() + 200_000, -3)
})

it('forgets the person before the session ends at the server, and keeps the chosen address', async () => {
  useAuth().setAuthUrl('https://sign-in.example')
  await signIn()
  localStorage.setItem('currentuser', 'jsmith')
  // Checks storage at the very moment when the page that ends the session opens: if the app were
  // left there with tokens still stored, a new start would find them.
  vi.mocked(openWindow).mockImplementation(() => {
    expect(secrets.size).toBe(0)
    return null
  })

  await useAuth().logout()
  // Two revocations, first of the access token, then of the refresh token.
  expect(requests.map(({ form }) => form.get('token'))).toEqual([expect.any(String), 'refresh'])
  expect(vi.mocked(openWindow).mock.calls[0][0]).toContain(
    'https://sign-in.example/connect/endsession?id_token_hint=id&post_logout_redirect_uri=http%3A%2F%2F',
  )
  expect(localStorage.getItem('currentuser')).toBeNull()
  expect(localStorage.getItem('AuthBaseUrl')).toBe('https://sign-in.example')
})

it('signs out on the device also when the server is away, and says so afterwards', async () => {
  await signIn()
  useUser().data = { personId: 1 }
  // The first ending fails, and the second must run regardless.
  const endings = [vi.fn().mockRejectedValue(new Error('away')), vi.fn()]
  endings.forEach(useAuth().atSignOut)
  authorizationServer({ 'connect/revocation': () => ({ status: 500 }) })

  // The failed revocation is reported, but as the lines below show, the device has been cleared
  // and the session's page opened all the same.
  await expect(useAuth().logout()).rejects.toMatchObject({ status: 500 })
  expect(useAuth()).toMatchObject({ isAuthenticated: false, status: 'loading' })
  expect(secrets.size).toBe(0)
  for (const ending of endings) expect(ending).toHaveBeenCalledTimes(1)
  expect(useUser().data).toEqual({})
  expect(openWindow).toHaveBeenCalledTimes(1)
})

it.each([
  ['notifications', () => useNotifications().startPollingForNotifications()],
  ['the time clock', () => void useTimeClock().updateTimeClock(0)],
])('reads %s no more for whoever has left', async (_, begin) => {
  await signIn()
  useUser().data = { personId: 1 }
  const read = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  begin()
  await vi.advanceTimersByTimeAsync(30_000)
  // The second read shows that polling is really running; without it, the unchanged count after
  // ten minutes would prove nothing.
  expect(read).toHaveBeenCalledTimes(2)

  await useAuth().logout()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(read).toHaveBeenCalledTimes(2)
})

it('takes away what only the person who leaves may see', async () => {
  await signIn()
  const card = { close: vi.fn(), onLoadStart() {}, onLoadError() {}, onExit() {} }
  vi.mocked(openWindow).mockReturnValueOnce(card)
  await useCards().openExternalCard({ url: '#/mobile/cards/costs' })
  messages.showSuccessMessage('Saved')
  // Kept without awaiting it, because the question stays open until the sign-out closes it.
  const confirmed = messages.showConfirm('Delete it?')
  useTimeClock().currentTimeSegment = { startTime: new Date(), endTime: null, timeManagerId: 1 }
  useDashboards().floats = [{ name: 'costs', i: '1' }]
  const readSettings = (data: string) => takeOrSend('/settings', async () => answer(data))
  // Leaves an answer waiting for whoever asks for the settings next. It belongs to the person who
  // leaves.
  readAhead(() => readSettings('theirs'))

  await useAuth().logout()
  expect(card.close).toHaveBeenCalled()
  expect(toasts).toEqual([])
  expect(useTimeClock().clockedIn).toBe(false)
  expect(useDashboards().floats).toEqual([])
  // An open question is answered with no, so that nothing gets deleted after its owner has gone.
  expect(await confirmed).toBe(false)
  // Were the waiting answer still there, `takeOrSend` would hand out "theirs" instead of sending.
  expect(await readSettings('of the next')).toMatchObject({ data: 'of the next' })
})

it('reckons with a session at the server from the first sign-out on', async () => {
  await signIn()
  expect(lastSession.mayGoOn()).toBe(false)
  await useAuth().logout()
  expect(lastSession.mayGoOn()).toBe(true)
})

it.each([
  { username: 'jsmith', has: 'signed out' },
  { username: 'other', has: 'signed in' },
])('ends when $username has $has in another tab, and leaves alone who is signed in there', async (news) => {
  await signIn()
  useDashboards().floats = [{ name: 'costs', i: '1' }]
  // A channel doesn't hear its own messages, so a second one with the same name plays the other
  // tab.
  const elsewhere = new BroadcastChannel('sign-out')
  // Neither of these two concerns the sign-in here: somebody else has left, and the same person
  // has signed in.
  elsewhere.postMessage({ username: 'other', has: 'signed out' })
  elsewhere.postMessage({ username: 'jsmith', has: 'signed in' })
  // Messages arrive through the real event loop, and the wait below would not end by itself under
  // the fake clock.
  vi.useRealTimers()
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(useAuth().isAuthenticated).toBe(true)

  const next = JSON.stringify(tokens(600, 'other'))
  // Storage is shared with the other tab, so what lies there now belongs to the next person and
  // must survive the ending here.
  secrets.set('tokenInfo', next)
  elsewhere.postMessage(news)
  await vi.waitFor(() => expect(useAuth()).toMatchObject({ isAuthenticated: false, interrupted: 'jsmith' }))
  // They may come back.
  expect(useDashboards().floats).toHaveLength(1)
  expect(secrets.get('tokenInfo')).toBe(next)
  elsewhere.close()
})

it('revokes tokens that are stored but not held', async () => {
  // Goes into storage alone, without `setTokenFromStorage`, so the store itself holds no token to
  // revoke.
  secrets.set('tokenInfo', JSON.stringify(tokens(-60)))
  await useAuth().performLogoutRequests()
  expect(paths()).toEqual(['connect/revocation', 'connect/revocation'])
  expect(secrets.size).toBe(0)
})

it('refreshes once for many refused requests, and signs out once when that is refused, too', async () => {
  await signIn()
  const ending = vi.fn()
  useAuth().atSignOut(ending)
  authorizationServer({
    'connect/token': () => ({ status: 400 }),
    'connect/revocation': () => ({ status: 400 }),
  })

  // The three get 401 at about the same time and have to share one refresh; how they end
  // themselves doesn't matter here.
  await Promise.allSettled([ApiHttpClient.get('a'), ApiHttpClient.get('b'), ApiHttpClient.get('c')])
  // Vitest gives up on timers that go on for ever, so this also needs the polling to have stopped.
  await vi.runAllTimersAsync()
  expect(ending).toHaveBeenCalledTimes(1)
  expect(paths()).toEqual(['connect/token', 'connect/revocation', 'connect/revocation'])
  // Nobody asked to leave, so the page that ends the session at the server stays closed, unlike
  // after a chosen sign-out.
  expect(openWindow).not.toHaveBeenCalled()
})

it.each(['during', 'after'])('does not sign in again with a refresh that is answered %s the sign-out', async (when) => {
  await signIn()
  let answer = () => {}
  const waiting = new Promise<void>((resolve) => (answer = resolve))
  authorizationServer({ 'connect/token': () => waiting.then(() => ({ status: 200, data: tokens(1000) })) })
  const refresh = useAuth().refreshToken()
  // Removing the secrets becomes the moment at which the refresh is answered, which is the
  // narrowest gap between the two.
  vi.mocked(SecretStore.remove).mockImplementation(async (key) => {
    // As long as something is stored, a new start would go on with it.
    expect(useAuth().isAuthenticated).toBe(true)
    secrets.delete(key)
    if (when === 'after') return
    // Waits for the refresh inside the removal, so that tokens it might store would come after the
    // deletion. Calling `answer` again later does nothing, as a promise settles once.
    answer()
    await refresh
  })
  await useAuth().logout()
  answer()
  await refresh
  expect(useAuth().isAuthenticated).toBe(false)
  // Counts for both cases: an answer that comes too late leaves nothing in storage.
  expect(secrets.size).toBe(0)
})
