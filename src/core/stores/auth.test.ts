import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiHttpClient } from '../api/ApiHttpClient'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { serve } from '../api/server.fixture'
import { takeEndSessionPage } from '../auth/endSession'
import { signInRequest } from '../auth/signInRequest'
import { toBase64Url } from '../browser/base64'
import { messages, toasts } from '../messages'
import { SecretStore } from '../phone/secretStore'
import { openWindow } from '../phone/windows'
import { useAuth } from './auth'
import { useCards } from './cards'
import { useNotifications } from './notifications'
import { useTimeClock } from './timeClock'
import { useUser } from './user'

vi.mock('../phone/windows')

const encode = (claims: object) => toBase64Url(new TextEncoder().encode(JSON.stringify(claims)))

function tokens(secondsLeft: number, username: string | undefined = 'JSmith') {
  const exp = Date.now() / 1000 + secondsLeft
  return { access_token: `${encode({})}.${encode({ exp, username })}.s`, refresh_token: 'refresh', id_token: 'id' }
}

const secrets = new Map<string, string>()
let requests: { path: string; form: URLSearchParams }[]

interface Answer {
  status: number
  data?: unknown
}

/** The authorization server, which answers by path. The service itself knows nobody. */
function authorizationServer(answers: Record<string, () => Answer | Promise<Answer>>) {
  serve(async ({ url, body }) => {
    const [, path] = /\/(connect\/.*)/.exec(url) ?? []
    if (!path) return { status: 401 }
    requests.push({ path, form: new URLSearchParams(body) })
    const { status, data } = (await answers[path]?.()) ?? { status: 200 }
    return { status, body: JSON.stringify(data) }
  })
}

const paths = () => requests.map(({ path }) => path)

async function signIn(secondsLeft = 600) {
  secrets.set('tokenInfo', JSON.stringify(tokens(secondsLeft)))
  secrets.set('tokenInfoExpiresAt', String(Date.now() + secondsLeft * 1000))
  expect(await useAuth().setTokenFromStorage()).toBe(true)
}

beforeEach(() => {
  vi.useFakeTimers()
  for (const method of ['error', 'warn', 'info'] as const) vi.spyOn(console, method).mockReturnValue()
  secrets.clear()
  localStorage.clear()
  requests = []
  vi.spyOn(SecretStore, 'get').mockImplementation(async (key) => secrets.get(key) ?? null)
  vi.spyOn(SecretStore, 'set').mockImplementation(async (key, text) => void secrets.set(key, text))
  vi.spyOn(SecretStore, 'remove').mockImplementation(async (key) => void secrets.delete(key))
  vi.mocked(openWindow).mockReset()
  authorizationServer({})
  setActivePinia(createPinia())
})

it('signs in with an answer that was asked for here, once', async () => {
  const info = tokens(600)
  authorizationServer({ 'connect/token': () => ({ status: 200, data: info }) })
  const [query] = await signInRequest.create()
  const answer = {
    code: 'a&b+c%3D',
    scope: 'x y',
    state: query.replace('state=', ''),
    redirectUri: 'https://host/#/auth',
  }

  await expect(useAuth().authenticate({ ...answer, state: 'foreign' })).rejects.toThrow()
  expect(requests).toEqual([])

  await useAuth().authenticate(answer)
  expect(Object.fromEntries(requests[0].form)).toEqual({
    grant_type: 'authorization_code',
    client_id: 'Vantrel7Mobile',
    redirect_uri: 'https://host/#/auth',
    scope: 'x y',
    code: 'a&b+c%3D',
    code_verifier: expect.stringMatching(/^[\w-]{43}$/),
  })
  expect(useAuth()).toMatchObject({ isAuthenticated: true, authStatus: 'success' })
  expect(localStorage.getItem('currentuser')).toBe('jsmith')
  expect(JSON.parse(secrets.get('tokenInfo') ?? '')).toEqual(info)

  await expect(useAuth().authenticate(answer)).rejects.toThrow()
})

it('fails with the words of the server when the code is refused', async () => {
  const words = { friendlyMessage: 'Your account is locked.' }
  authorizationServer({ 'connect/token': () => ({ status: 400, data: words }) })
  const [query] = await signInRequest.create()
  const answer = { code: 'c', scope: 's', state: query.replace('state=', ''), redirectUri: 'https://host/#/auth' }
  await expect(useAuth().authenticate(answer)).rejects.toMatchObject({ data: words })
  expect(useAuth().isAuthenticated).toBe(false)
})

it.each([
  ['an expired sign-in', () => tokens(-60), -60],
  ['none', () => null, 60],
  ['a broken token', () => ({ access_token: 'x' }), 60],
])('does not restore %s', async (_case, info, secondsLeft) => {
  secrets.set('tokenInfo', JSON.stringify(info()))
  secrets.set('tokenInfoExpiresAt', String(Date.now() + secondsLeft * 1000))
  expect(await useAuth().setTokenFromStorage()).toBe(false)
  expect(useAuth().token).toBeNull()
})

it('refreshes the token in its last two minutes and keeps what the answer leaves out', async () => {
  await signIn(155)
  const { access_token } = tokens(1000)
  authorizationServer({ 'connect/token': () => ({ status: 200, data: { access_token } }) })

  await vi.advanceTimersByTimeAsync(30_000)
  expect(requests).toEqual([])
  await vi.advanceTimersByTimeAsync(30_000)
  expect(requests).toHaveLength(1)
  expect(useAuth().tokenInfo).toEqual({ access_token, refresh_token: 'refresh', id_token: 'id' })
})

it('takes the tokens that another tab has refreshed, but not another person’s', async () => {
  await signIn(100)
  secrets.set('tokenInfo', JSON.stringify(tokens(1000, 'other')))
  authorizationServer({ 'connect/token': () => ({ status: 500 }) })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(paths()).toEqual(['connect/token'])

  const newer = tokens(1000)
  secrets.set('tokenInfo', JSON.stringify(newer))
  await vi.advanceTimersByTimeAsync(30_000)
  expect(requests).toHaveLength(1)
  expect(useAuth().token).toBe(newer.access_token)
})

it('signs out when the token runs out', async () => {
  await signIn(30.5)
  authorizationServer({ 'connect/token': () => ({ status: 500 }) })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(useAuth().isAuthenticated).toBe(false)
  expect(useAuth().pollIntervalId).toBeNull()
})

it('forgets the person before the session ends at the server, and keeps the chosen address', async () => {
  useAuth().setAuthUrl('https://sign-in.example')
  await signIn()
  localStorage.setItem('currentuser', 'jsmith')
  vi.mocked(openWindow).mockImplementation(() => {
    expect(secrets.size).toBe(0)
    return null
  })

  await useAuth().logout()
  expect(requests.map(({ form }) => form.get('token'))).toEqual([expect.any(String), 'refresh'])
  expect(vi.mocked(openWindow).mock.calls[0][0]).toContain(
    'https://sign-in.example/connect/endsession?id_token_hint=id&post_logout_redirect_uri=https%3A%2F%2F',
  )
  expect(localStorage.getItem('currentuser')).toBeNull()
  expect(localStorage.getItem('AuthBaseUrl')).toBe('https://sign-in.example')
})

it('signs out on the device also when the server is away, and says so afterwards', async () => {
  await signIn()
  useUser().data = { personId: 1 }
  const endings = [vi.fn().mockRejectedValue(new Error('away')), vi.fn()]
  endings.forEach(useAuth().atSignOut)
  authorizationServer({ 'connect/revocation': () => ({ status: 500 }) })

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
  const answer = messages.showConfirm('Delete it?')

  await useAuth().logout()
  expect(card.close).toHaveBeenCalled()
  expect(toasts).toEqual([])
  expect(await answer).toBe(false)
})

it('leaves the end of a session whose window was blocked to the next window', async () => {
  await signIn()
  vi.mocked(openWindow).mockReturnValue(null)
  await useAuth().logout()
  expect(takeEndSessionPage()).toBe(vi.mocked(openWindow).mock.calls[0][0])
  expect(takeEndSessionPage()).toBe('')
})

it('revokes tokens that are stored but not held', async () => {
  secrets.set('tokenInfo', JSON.stringify(tokens(-60)))
  await useAuth().performLogoutRequests()
  expect(paths()).toEqual(['connect/revocation', 'connect/revocation'])
  expect(secrets.size).toBe(0)
})

it('runs one sign-out for many refusals, its own refused revocations included', async () => {
  await signIn()
  const ending = vi.fn()
  useAuth().atSignOut(ending)
  authorizationServer({ 'connect/revocation': () => ({ status: 400 }) })

  await Promise.allSettled([ApiHttpClient.get('a'), ApiHttpClient.get('b'), ApiHttpClient.get('c')])
  await vi.runAllTimersAsync()
  expect(ending).toHaveBeenCalledTimes(1)
  expect(requests).toHaveLength(2)
  expect(openWindow).toHaveBeenCalledTimes(1)
})

it('does not sign in again with a refresh that is answered after the sign-out', async () => {
  await signIn()
  let answer = () => {}
  const waiting = new Promise<void>((resolve) => (answer = resolve))
  authorizationServer({ 'connect/token': () => waiting.then(() => ({ status: 200, data: tokens(1000) })) })
  const refresh = useAuth().refreshToken()
  await useAuth().logout()
  answer()
  await refresh
  expect(useAuth().isAuthenticated).toBe(false)
  expect(secrets.size).toBe(0)
})
