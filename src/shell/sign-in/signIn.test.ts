/*
 * Drives useSignIn the way the login page does and checks what it makes of each way a sign-in can
 * go. The window, the secret store and the requests are replaced, while the logic between them is
 * real. A test usually prepares a fakeWindow, gets a page from loginPage, presses the button and
 * then speaks for the window through messages, addresses or its end. Time stands still unless a
 * test moves it, so whatever must happen within the press itself can be checked right after it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { AuthHttpClient } from '../../core/auth/AuthHttpClient'
import { lastSession } from '../../core/auth/endSession'
import { signInChannel } from '../../core/auth/signInChannel'
import { NoAnswer } from '../../core/api/NoAnswer'
import { signInRequest } from '../../core/auth/signInRequest'
import { SecretStore } from '../../core/phone/secretStore'
import { isPhoneShell } from '../../core/phone/shell'
import { openWindow } from '../../core/phone/windows'
import { useApp } from '../../core/stores/app'
import { useAuth } from '../../core/stores/auth'
import { useUser } from '../../core/stores/user'
import { useSignIn } from './signIn'

// Without a factory, openWindow becomes an empty mock that returns undefined until a test says
// otherwise. Of the shell module below, only isPhoneShell is replaced.
vi.mock('../../core/phone/windows')
vi.mock('../../core/phone/shell', async (load) => ({ ...(await load<object>()), isPhoneShell: vi.fn() }))

/**
 * What SecretStore.get finds. An entry under "tokenInfo" makes the page believe in a stored
 * sign-in, so it has to be there before loginPage runs if the start is to see it.
 */
const secrets = new Map<string, string>()
const tokens = { access_token: 'a', refresh_token: 'r', id_token: 'i' }

/** Stands in for the next window that the page opens; the test speaks for what is shown in it. */
function fakeWindow() {
  // One object serves as the window and as the default source of its messages, so a message can be
  // told apart by its sender. "about:blank" stands for a window whose page has not come yet.
  const frame = { closed: false, location: { href: 'about:blank' } } as Window
  const opened = {
    frame,
    close: vi.fn(),
    loadStart: (() => {}) as (url: string) => void,
    loadError: (() => {}) as (message: string) => void,
    // These do nothing until the code under test registers its listeners, which overwrite them.
    // Read them from the object after the press: a copy taken earlier would stay without effect.
    exit: () => {},
    say: (data: object, { origin = location.origin, source = frame } = {}) =>
      window.dispatchEvent(new MessageEvent('message', { data, origin, source })),
  }
  // The newest fakeWindow is what the following openWindow calls return, so a second attempt needs
  // its own call; otherwise it would get the old frame, which may be closed.
  vi.mocked(openWindow).mockReturnValue({
    close: opened.close,
    onLoadStart: (listener) => (opened.loadStart = listener),
    onLoadError: (listener) => (opened.loadError = listener),
    onExit: (listener) => (opened.exit = listener),
    window: frame,
  })
  return opened
}

type FakeWindow = ReturnType<typeof fakeWindow>

/**
 * Returns once beginAuthentication is through, so the request is ready and a press can open the
 * window without waiting. Whatever the start itself should meet, such as a stored sign-in or a spy
 * on setTokenFromStorage, must be set up before this call.
 */
async function loginPage({ isPhone = false } = {}) {
  vi.mocked(isPhoneShell).mockReturnValue(isPhone)
  const authenticate = vi.spyOn(useAuth(), 'authenticate').mockResolvedValue(tokens)
  // Stands in for loading the user: completeSignIn reads the username from this data afterwards
  // and hands it to setUsername.
  const init = vi.spyOn(useApp(), 'init').mockImplementation(async () => {
    useUser().data = { username: 'jsmith' }
  })
  const goOn = vi.fn(async () => {})
  const page = useSignIn(goOn)
  await page.beginAuthentication()
  return { page, authenticate, init, goOn }
}

/** Lets everything happen that needs no waiting. */
const settle = () => vi.advanceTimersByTimeAsync(0)

// Resets all that outlives a test. The new pinia also brings new stores, which drops the spies
// that the test before has put on the old ones.
beforeEach(() => {
  vi.useFakeTimers()
  // Keeps the output quiet, as showFailure logs each failure that the tests provoke.
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(SecretStore, 'get').mockImplementation(async (key) => secrets.get(key) ?? null)
  vi.mocked(openWindow).mockReset()
  secrets.clear()
  localStorage.clear()
  setActivePinia(createPinia())
  AuthHttpClient.setBaseUrl('https://sign-in.example')
})

it('opens the window with the very press, and goes on with the answer of that window', async () => {
  const opened = fakeWindow()
  const { page, authenticate, goOn } = await loginPage()

  // Not awaited, since it ends only with the answer. That openWindow has been called by the next
  // line proves that nothing is waited for between press and window.
  void page.handleAuthenticationLauncher()
  expect(openWindow).toHaveBeenCalledTimes(1)
  const [address] = vi.mocked(openWindow).mock.calls[0]
  expect(address).toMatch(/^https:\/\/sign-in\.example\/connect\/authorize\?client_id=.+&state=.+&code_challenge=.+/)

  // Each of these three is wrong in one point: a code from another source, a code from the
  // authorization server's origin instead of the page's own, and a cancel from a foreign origin.
  opened.say({ code: 'c', scope: 's', state: 'x' }, { source: window })
  opened.say({ code: 'c', scope: 's', state: 'x' }, { origin: 'https://sign-in.example' })
  opened.say({ action: 'login-cancel' }, { origin: 'https://elsewhere.example' })
  await settle()
  expect(authenticate).not.toHaveBeenCalled()

  // The code arrives as it was sent: "a%2Bb" is not decoded on this way, unlike the address that a
  // phone reads.
  opened.say({ code: 'a%2Bb', scope: 'one two', state: 'x' })
  await settle()
  expect(authenticate).toHaveBeenCalledExactlyOnceWith({
    code: 'a%2Bb',
    scope: 'one two',
    state: 'x',
    redirectUri: `${location.origin}/#/auth`,
  })
  expect(useUser().username).toBe('jsmith')
  expect(goOn).toHaveBeenCalledTimes(1)
})

it('opens the window within a press that comes before all is ready', async () => {
  const opened = fakeWindow()
  const page = useSignIn(async () => {})
  // Not awaited, so the press falls into the time in which the page still prepares its request.
  void page.beginAuthentication()
  const pressed = page.handleAuthenticationLauncher()
  expect(openWindow).toHaveBeenCalledTimes(1)
  await vi.waitFor(() => expect(openWindow).toHaveBeenCalledTimes(2))
  const [blank, signIn] = vi.mocked(openWindow).mock.calls
  // The second call repeats the name and the features of the blank window, so the browser loads
  // the sign-in page into that window instead of opening another.
  expect(signIn).toEqual([expect.stringContaining('/connect/authorize'), blank[1], blank[2]])
  opened.say({ error: 'access_denied' })
  await pressed
})

// Four presses, each on a new page. The first has nothing to remember. The second follows
// expectEnd and asks. Clearing localStorage makes the third forget it. The fourth finds tokens
// that cannot be gone on with, so askServer calls expectEnd itself before it builds the address.
// That gives false, true, false, true.
it('asks who is there from the first sign-out on, and where a sign-in is left over', async () => {
  const prompts: boolean[] = []
  async function press() {
    fakeWindow()
    const { page } = await loginPage()
    void page.handleAuthenticationLauncher()
    await settle()
    // The prompt is the last part that authorizationPage adds, so the end of the address tells
    // whether it is there.
    prompts.push(String(vi.mocked(openWindow).mock.lastCall?.[0]).endsWith('&prompt=login'))
    page.cancelAuthentication()
  }
  await press()
  lastSession.expectEnd()
  await press()
  localStorage.clear()
  await press()

  secrets.set('tokenInfo', JSON.stringify(tokens))
  vi.spyOn(useAuth(), 'setTokenFromStorage').mockResolvedValue(false)
  const giveUpTokens = vi.spyOn(useAuth(), 'giveUpTokens').mockResolvedValue()
  await press()
  expect(prompts).toEqual([false, true, false, true])
  expect(giveUpTokens).toHaveBeenCalledExactlyOnceWith({ endsSession: false })
})

it('neither goes on with nor ends the sign-in of somebody else in another tab', async () => {
  // The username in the middle part of the token differs from the interrupted "jsmith", which
  // marks the stored sign-in as another person's.
  const theirs = { access_token: `e30.${btoa('{"username":"other"}')}.s` }
  useAuth().interrupted = 'jsmith'
  secrets.set('tokenInfo', JSON.stringify(theirs))
  const setTokenFromStorage = vi.spyOn(useAuth(), 'setTokenFromStorage')
  const giveUpTokens = vi.spyOn(useAuth(), 'giveUpTokens')
  const { page } = await loginPage()
  // Pressed twice because each attempt ends with prepare, which reads the store again: the foreign
  // tokens must not pass for the page's own then either.
  for (let press = 0; press < 2; press++) {
    fakeWindow()
    const pressed = page.handleAuthenticationLauncher()
    await settle()
    page.cancelAuthentication()
    await pressed
  }
  expect(openWindow).toHaveBeenCalledTimes(2)
  expect(setTokenFromStorage).not.toHaveBeenCalled()
  expect(giveUpTokens).not.toHaveBeenCalled()
})

it('takes the answer of a window that has been cut off, which seems closed as soon as its page has come', async () => {
  const { frame } = fakeWindow()
  const { page, authenticate } = await loginPage()
  void page.handleAuthenticationLauncher()
  // The page comes, and half a second later the window seems closed. So soon after loading, that
  // does not count as a cancel: after 30 seconds the page still waits, and the answer may come
  // over signInChannel.
  Object.assign(frame.location, { href: 'https://sign-in.example/' })
  await vi.advanceTimersByTimeAsync(500)
  Object.assign(frame, { closed: true })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(page.authenticating.value).toBe(true)

  const [address] = vi.mocked(openWindow).mock.calls[0]
  // The state from the opened address tells whose answer it is: an offer with another state is
  // turned down, and the one with this state is taken.
  const state = new URL(address).searchParams.get('state') ?? ''
  vi.useRealTimers()
  expect(await signInChannel.offer({ code: 'c', state: 'another' })).toBe(false)
  expect(await signInChannel.offer({ code: 'c', state })).toBe(true)
  await vi.waitFor(() => expect(authenticate).toHaveBeenCalledTimes(1))
})

it('takes a phone’s answer from its own redirect address only, decoded once', async () => {
  const opened = fakeWindow()
  const { page, authenticate } = await loginPage({ isPhone: true })
  void page.handleAuthenticationLauncher()

  // The first address has a code but another host. The second merely begins like the redirect
  // address, so comparing beginnings would not do. Only the third counts, and decoding it once
  // turns "a%252Bb" into "a%2Bb".
  opened.loadStart('https://sign-in.example/help?code=1&scope=s')
  opened.loadStart('https://app.vantrel.example.evil.example/?code=1&scope=s')
  opened.loadStart('https://app.vantrel.example?code=a%252Bb&scope=one%20two&state=x')
  await settle()
  expect(authenticate).toHaveBeenCalledExactlyOnceWith({
    code: 'a%2Bb',
    scope: 'one two',
    state: 'x',
    redirectUri: 'https://app.vantrel.example',
  })
  expect(opened.close).toHaveBeenCalled()
})

// The last column is the text expected in loginException, or false where the attempt counts as
// cancelled and only the notice speaks.
it.each<[string, (opened: FakeWindow) => void, string | false]>([
  [
    'the cancel button of the sign-in page',
    ({ say }) => say({ action: 'login-cancel' }, { origin: 'https://sign-in.example' }),
    false,
  ],
  ['a sign-in refused at the authorization server', ({ say }) => say({ error: 'access_denied' }), false],
  ['a closed in-app browser', ({ exit }) => exit(), false],
  [
    'a closed pop-up',
    ({ frame }) => {
      Object.assign(frame.location, { href: 'https://sign-in.example/' })
      // The page has stood for 1.5 seconds before the window closes, so this is a person closing
      // it, unlike the half second of the window that was cut off.
      vi.advanceTimersByTime(1_500)
      Object.assign(frame, { closed: true })
    },
    false,
  ],
  [
    'a failure of the authorization server',
    ({ say }) => say({ error: 'server_error' }),
    'An unexpected error occurred',
  ],
  ['a page that does not load', ({ loadError }) => loadError('No connection'), 'No connection.\nif you continue'],
  ['no answer', () => vi.advanceTimersByTime(120_000), 'Login timed out. Please try again.'],
])('after %s says so and can be tried again', async (_, happen, words) => {
  const opened = fakeWindow()
  const { page } = await loginPage()
  void page.handleAuthenticationLauncher()
  expect(page.authenticating.value).toBe(true)

  // Runs after the press, so the functions that the cases take out of the window are the
  // registered listeners.
  happen(opened)
  await vi.advanceTimersByTimeAsync(1_000)
  await vi.waitFor(() => expect(page.authenticating.value).toBe(false))
  expect(page.notice.value).toBe(words ? '' : 'Sign in was cancelled.')
  if (words) expect(page.loginException.value).toContain(words)

  // A cancelled or failed attempt prepares a new request, so this press opens its window at once
  // and clears the old message before that.
  fakeWindow()
  void page.handleAuthenticationLauncher()
  expect(openWindow).toHaveBeenCalledTimes(2)
  expect(page.loginException.value).toBe(false)
})

it('says so when the browser stores nothing, and tries again with the next press', async () => {
  // Fails once only. The start is left without a request, and the press therefore begins anew
  // instead of opening a window.
  const store = vi.spyOn(signInRequest, 'create').mockRejectedValueOnce(new Error('QuotaExceededError'))
  const { page } = await loginPage()
  expect(page.authenticating.value).toBe(false)
  expect(page.loginException.value).toContain('unexpected error')

  await page.handleAuthenticationLauncher()
  expect(store).toHaveBeenCalledTimes(2)
  expect(page.loginException.value).toBe(false)
  // The request became ready only after the press, so the window is left to the next one.
  expect(openWindow).not.toHaveBeenCalled()
})

it.each([
  ['is blocked', () => null, 'blocked'],
  [
    'has an address that leads nowhere',
    () => {
      throw new SyntaxError('Invalid URL')
    },
    'unexpected error',
  ],
])('says at once that the window %s', async (_, open, words) => {
  vi.mocked(openWindow).mockImplementation(open)
  const { page } = await loginPage()
  // No timer is moved here, so the press can only end because the failure is reported at once and
  // not after the time limit.
  await page.handleAuthenticationLauncher()
  expect(page.loginException.value).toContain(words)
  expect(page.authenticating.value).toBe(false)
})

it('shows what the service says about a failed start-up, and signs in anew after it', async () => {
  const opened = fakeWindow()
  const { page, init, goOn } = await loginPage()
  init.mockRejectedValueOnce({ status: 500, data: { friendlyMessage: 'Closed for today.' } })
  void page.handleAuthenticationLauncher()
  // The replaced authenticate stores nothing, so these two lines do what a real one would leave
  // behind: tokens in the store and in the page. After the failed start, prepare takes them for
  // its own, and the next press gives them up.
  secrets.set('tokenInfo', '{}')
  useAuth().token = 'a'
  opened.say({ code: 'c', scope: 's', state: 'x' })
  await vi.waitFor(() => expect(page.authenticating.value).toBe(false))
  expect(page.loginException.value).toBe('Closed for today.\nif you continue to have trouble, please contact support.')
  expect(goOn).not.toHaveBeenCalled()

  const giveUpTokens = vi.spyOn(useAuth(), 'giveUpTokens').mockResolvedValue()
  void page.handleAuthenticationLauncher()
  await settle()
  expect(giveUpTokens).toHaveBeenCalledTimes(1)
  expect(openWindow).toHaveBeenCalledTimes(2)
})

it('sends nobody to support for want of a connection', async () => {
  secrets.set('tokenInfo', JSON.stringify(tokens))
  // NoAnswer is looked at before any words of the service, so the text comes without the ending
  // that names support.
  vi.spyOn(useAuth(), 'setTokenFromStorage').mockRejectedValue(new NoAnswer())
  const { page } = await loginPage()
  expect(page.loginException.value).toBe('The service could not be reached. Please check your connection.')
})

it('goes on with a stored sign-in without opening a window', async () => {
  secrets.set('tokenInfo', JSON.stringify(tokens))
  vi.spyOn(useAuth(), 'setTokenFromStorage').mockResolvedValue(true)
  const { authenticate, goOn } = await loginPage({ isPhone: true })
  // Without an answer completeSignIn skips authenticate and goes straight to the start, so the
  // stored tokens are enough.
  expect(goOn).toHaveBeenCalledTimes(1)
  expect(authenticate).not.toHaveBeenCalled()
  expect(openWindow).not.toHaveBeenCalled()
})

it('keeps a sign-in with which the start has failed, shows the reason, and goes on with it', async () => {
  secrets.set('tokenInfo', JSON.stringify(tokens))
  // On a phone a known last user makes begin open the window by itself. Here it must not, since
  // the window would cover the reason of the failure.
  localStorage.setItem('currentuser', 'jsmith')
  vi.spyOn(useAuth(), 'setTokenFromStorage').mockResolvedValue(true)
  vi.spyOn(useApp(), 'init').mockRejectedValueOnce({ status: 500, data: { friendlyMessage: 'Closed for today.' } })
  const goOn = vi.fn(async () => {})
  vi.mocked(isPhoneShell).mockReturnValue(true)
  const page = useSignIn(goOn)
  await page.beginAuthentication()
  expect(page.loginException.value).toContain('Closed for today.')
  // True because there is both a failure and a sign-in to go on with: prepare finds the very
  // tokens that were tried and keeps them.
  expect(page.canTryAgain.value).toBe(true)

  vi.mocked(useApp().init).mockResolvedValue()
  await page.beginAuthentication()
  expect(goOn).toHaveBeenCalledTimes(1)
  expect(openWindow).not.toHaveBeenCalled()
})

it('asks a phone’s last user at once when the stored sign-in has expired', async () => {
  // Only the expiry is stored and no tokens, so there is nothing to go on with and the start turns
  // to the window.
  secrets.set('tokenInfoExpiresAt', String(Date.now() - 60_000))
  localStorage.setItem('currentuser', 'jsmith')
  fakeWindow()
  // Not awaited: beginAuthentication now lasts until the window gives an answer, and none comes
  // here.
  void loginPage({ isPhone: true })
  await vi.waitFor(() => expect(openWindow).toHaveBeenCalledTimes(1))
})
