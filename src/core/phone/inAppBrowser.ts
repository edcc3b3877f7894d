import { deployment } from '../deployment'
import type { OpenedWindow } from './openedWindow'

/** How long a hidden window may go on when another one is wanted, in milliseconds. */
const PATIENCE = 5000

/** Makes room for the next window: the shell tells which one an event is about only once it has opened. */
let makeRoom = async () => {}

/**
 * A window of the phone shell. It closes by itself when the address to which the authorization server sends phones
 * back begins to load: nothing is to be seen there.
 */
export function openInAppBrowser(url: string, features: string): OpenedWindow {
  const wanted = Object.fromEntries(features.split(',').map((feature) => feature.split('=')))
  const isHidden = wanted.hidden === 'yes'
  const clearsData = wanted.cleardata === 'yes' || wanted.clearcache === 'yes'

  let tellLoadStart: (url: string) => void = () => {}
  let tellLoadError: (message: string) => void = () => {}
  let tellExit = () => {}
  let isClosed = false
  let isClosedByHand = false
  let finish = () => {}
  const finished = new Promise<void>((resolve) => (finish = resolve))

  function close() {
    isClosed = true
    finish()
  }

  function leave() {
    if (isClosed) return
    close()
    tellExit()
  }

  function fail(message: string) {
    if (isClosed) return
    tellLoadError(message)
    // Nobody sees a hidden window, so nobody would close it.
    if (isHidden) leave()
  }

  function begin(address: string) {
    if (isClosed || !address) return
    tellLoadStart(address)
    if (new URL(address).hostname === deployment.appHost) leave()
  }

  function giveUp(error: unknown) {
    console.error(error)
    fail('The window could not be opened.')
    leave()
  }

  async function show(makeRoomBefore: () => Promise<void>) {
    const [{ Capacitor }, { InAppBrowser }] = await Promise.all([
      import('@capacitor/core'),
      import('@capgo/inappbrowser'),
    ])
    await makeRoomBefore()

    // Android reports a missing picture like a missing page, iOS an interrupted load like a failed one. Only while
    // no page has come does a failure mean that none will. Android tells of an address when its page comes.
    let hasPage = false
    const isAndroid = Capacitor.getPlatform() === 'android'
    /** Windows that its pages have opened, which lie on top: the person closes them to go on here. */
    const popups = new Set<string | undefined>()
    const listeners = await Promise.all([
      InAppBrowser.addListener('urlChangeEvent', ({ url }) => {
        hasPage ||= isAndroid
        begin(url)
      }),
      InAppBrowser.addListener('browserPageLoaded', () => (hasPage = true)),
      InAppBrowser.addListener('pageLoadError', () => {
        if (!hasPage) fail('The page could not be loaded.')
      }),
      InAppBrowser.addListener('popupWindowOpened', ({ id }) => popups.add(id)),
      InAppBrowser.addListener('closeEvent', ({ id }) => {
        if (popups.delete(id)) return
        isClosedByHand = !isClosed
        leave()
      }),
    ])
    try {
      // The end of a session needs the cookies of that session.
      if (clearsData && !isHidden) await Promise.all([InAppBrowser.clearAllCookies(), InAppBrowser.clearCache()])
      if (isClosed) return

      const opening = InAppBrowser.openWebView({
        url,
        blockedHosts: [deployment.appHost],
        // The nearest thing to a hidden window: it shows only when a page wants something of the person.
        isPresentAfterPageLoad: isHidden,
        visibleTitle: wanted.location !== 'no',
        toolbarTextColor: wanted.closebuttoncolor,
        // Without this margin, the last lines of a page lie under Android's own buttons. iOS lets people scroll them clear.
        enabledSafeBottomMargin: isAndroid,
      }).catch(giveUp)
      // Android answers for a hidden window only when a page has come, which may be never.
      if (!isHidden) await opening
      await finished
      for (const id of [...popups].reverse()) await InAppBrowser.close({ id, isAnimated: false })
      if (!isClosedByHand) await InAppBrowser.close({ isAnimated: false })
    } finally {
      await Promise.all(listeners.map((listener) => listener.remove()))
    }
  }

  const gone = show(makeRoom).catch(giveUp)
  makeRoom = async () => {
    if (isHidden) await Promise.race([finished, new Promise((resolve) => setTimeout(resolve, PATIENCE))])
    leave()
    await gone
  }

  return {
    close,
    onLoadStart: (listener) => (tellLoadStart = listener),
    onLoadError: (listener) => (tellLoadError = listener),
    onExit: (listener) => (tellExit = listener),
  }
}
