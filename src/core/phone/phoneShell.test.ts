/*
 * Drives windows, secrets, files and device settings as they run inside the phone shell, which the
 * bare import puts in place. Requests end in a faked `fetch` that answers from `pages`, and what a
 * window reports is gathered in one list, `told`, so that the order of addresses, failures and the
 * exit can be checked. The in-app browser lives in the shared document, where the tests find its
 * parts and wait for it to go.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import '../../../sample-service/phone-shell.js'
import { openInViewer } from './fileViewer'
import { SecretStore } from './secretStore'
import { prepareDevice } from './shell'
import { openWindow } from './windows'

const authorize = 'https://authentication.vantrel.example/connect/authorize'
/**
 * Functions, since the body of a `Response` can be read only once. The link's `?person=ana`
 * resolves against the first address and so leads to the second entry.
 */
const pages: Record<string, () => Response> = {
  [authorize]: () => new Response('<a href="?person=ana">Ana</a>', { headers: { 'content-type': 'text/html' } }),
  [`${authorize}?person=ana`]: () => Response.json({ location: 'https://app.vantrel.example/?code=abc' }),
}

const inAppBrowser = () => document.querySelector('body > div')?.shadowRoot
/**
 * A window draws its parts some time after `openWindow` returns: `waitFor` runs this again as long
 * as it throws, and the first click ends it.
 */
const press = (selector: string) =>
  vi.waitFor(() => {
    const element = inAppBrowser()?.querySelector<HTMLElement>(selector)
    if (!element) throw new Error(`No ${selector}`)
    element.click()
  })

function open(features?: string) {
  const opened = openWindow(authorize, '_blank', features)
  const told: string[] = []
  opened?.onLoadStart((url) => told.push(url))
  opened?.onLoadError((message) => told.push(message))
  opened?.onExit(() => told.push('exit'))
  return { opened, told }
}

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(window, 'fetch').mockImplementation(async (url) => pages[String(url)]?.() ?? Response.error())
})

it('tells where a window goes, and closes it when the redirect address begins to load', async () => {
  const { told } = open('clearcache=yes')
  await press('a')

  await vi.waitFor(() => expect(told).toContain('exit'))
  expect(told).toEqual([authorize, `${authorize}?person=ana`, 'https://app.vantrel.example/?code=abc', 'exit'])
  // Three addresses are told but two requested: the redirect address is reported without being
  // fetched.
  expect(fetch).toHaveBeenCalledTimes(2)
  await vi.waitFor(() => expect(inAppBrowser()).toBeUndefined())
})

it('tells that the person has closed a window, but not that the client has', async () => {
  const byPerson = open()
  await press('button')
  await vi.waitFor(() => expect(byPerson.told).toEqual([authorize, 'exit']))

  const byClient = open()
  await vi.waitFor(() => expect(byClient.told).toEqual([authorize]))
  byClient.opened?.close()
  // An `exit` could still arrive while the window is going, so its absence is checked only after
  // the window has left the document.
  await vi.waitFor(() => expect(inAppBrowser()).toBeUndefined())
  expect(byClient.told).toEqual([authorize])
})

it('tells when a page cannot be loaded, and leaves no hidden window behind', async () => {
  vi.mocked(fetch).mockRejectedValue(new TypeError('offline'))
  const { told } = open('location=no,hidden=yes')

  // The message stands where the address would: a page that fails is not told as a load that has
  // started.
  await vi.waitFor(() => expect(told).toEqual(['The page could not be loaded.', 'exit']))
  await vi.waitFor(() => expect(inAppBrowser()).toBeUndefined())
})

it('stays open while the person visits a window that its page has opened', async () => {
  const { told } = open()
  await vi.waitFor(() => expect(told).toEqual([authorize]))
  window.phoneShell.visitPopup()
  await press('a')

  await vi.waitFor(() => expect(told).toContain('https://app.vantrel.example/?code=abc'))
})

it('lets a hidden window finish before the next one opens', async () => {
  let answer: (response: Response) => void = () => {}
  // Holds back the answer to the first request only; the next window's request falls through to
  // `pages`. A promise runs its executor at once, so `answer` is already the real one when the
  // windows open.
  vi.mocked(fetch).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const ending = open('hidden=yes')
  const next = open()
  await vi.waitFor(() => expect(fetch).toHaveBeenCalled())
  expect(inAppBrowser()).toBeUndefined()

  answer(Response.json({ location: 'https://app.vantrel.example/' }))
  await vi.waitFor(() => expect(next.told).toEqual([authorize]))
  expect(ending.told).toEqual([authorize, 'https://app.vantrel.example/', 'exit'])
  next.opened?.close()
})

it("reads the app's own files where a window can reach them", async () => {
  const opened = openWindow('./static/terms.pdf', '_blank')
  await vi.waitFor(() => expect(fetch).toHaveBeenCalled())
  // The relative path resolves to the page's own origin, which `publicAddress` swaps for
  // `deployment.apiUrl` without its closing `/` or `/api`.
  const address = 'https://vantrel.example/static/terms.pdf'
  expect(vi.mocked(fetch).mock.lastCall?.[0]).toBe(address)
  opened?.close()

  const phoneBrowser = vi.spyOn(window, 'open').mockReturnValue(null)
  openWindow('./static/terms.pdf', '_system')
  expect(phoneBrowser.mock.lastCall?.[0]).toBe(address)
})

it('keeps secrets in the storage of the phone', async () => {
  await SecretStore.set('tokenInfo', '{"access_token":"a.b.c"}')
  expect(await SecretStore.get('tokenInfo')).toBe('{"access_token":"a.b.c"}')
  await SecretStore.remove('tokenInfo')
  expect(await SecretStore.get('tokenInfo')).toBeNull()
})

it('hands files to the app for them, whatever their names', async () => {
  const shown = vi.fn()
  // Needs a `function`: an arrow would not get the clicked link as `this`.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    shown(this.download, this.href)
  })
  await openInViewer(new Blob(['text'], { type: 'text/plain' }), '../../Costs 2026/27.txt')
  // Every slash has become a dash and the two leading dots are gone, while the dots in the middle
  // stay.
  expect(shown).toHaveBeenCalledWith('-..-Costs 2026-27.txt', `data:text/plain;base64,${btoa('text')}`)
})

it('prepares the device also when it refuses a setting', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const asked: unknown[] = []
  const nativePromise = async (_plugin: string, method: string, options: unknown) => {
    if (method === 'lock') throw new Error('The device turns as it likes.')
    asked.push([method, options])
  }
  Object.assign(window.Capacitor ?? {}, { nativePromise })

  await prepareDevice({ isPhone: true, isAndroid: true })
  expect(log).toHaveBeenCalledTimes(1)
  // The refused `lock` is logged and missing here, yet both plugins still set the status bar: a
  // phone asks for the look `default`, which ends as `LIGHT`. On Android the keyboard settings are
  // left out.
  expect(asked).toEqual([
    ['setStyle', { style: 'LIGHT' }],
    ['setStyle', { style: 'LIGHT', bar: 'StatusBar' }],
  ])
  expect([...document.body.classList]).toEqual(['vantrel', 'android'])
})
