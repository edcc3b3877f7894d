import { deployment } from '../deployment'
import { openInAppBrowser } from './inAppBrowser'
import { isPhoneShell } from './shell'
import type { OpenedWindow } from './openedWindow'

/** What to tell the person when `openWindow` gives null. */
export const POPUPS_BLOCKED =
  'Uh oh! It looks like you have popups blocked. Please enable popups in your browser and retry the action.'

const silent: OpenedWindow = { close() {}, onLoadStart() {}, onLoadError() {}, onExit() {} }

/** Only the client itself can read the files inside the app. The host of the service serves the same ones. */
function publicAddress(url: string) {
  const { href } = new URL(url, document.baseURI)
  return href.replace(`${location.origin}/`, deployment.apiUrl.replace(/\/(api)?$/, '') + '/')
}

/**
 * The one way to open a window. Null when the browser blocks it. On a phone, the name "_system" hands the address to
 * the phone's own browser.
 */
export function openWindow(url: string, name: string, features = ''): OpenedWindow | null {
  if (isPhoneShell()) {
    if (name !== '_system') return openInAppBrowser(publicAddress(url), features)
    window.open(publicAddress(url), name, features)
    return silent
  }
  const opened = window.open(url, name, features)
  return opened && { ...silent, close: () => opened.close(), window: opened }
}
