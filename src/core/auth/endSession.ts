import { openWindow } from '../phone/windows'
import { useDevice } from '../stores/device'
import { AuthHttpClient } from './AuthHttpClient'
import { windowFeatures } from './windowFeatures'

/** The page that ends the last session, as long as no window is known to have shown it. */
let waitingPage = ''

// Our own "/sign-out" page tells that it has been reached. A browser's window may also fail, say offline.
window.addEventListener('message', ({ origin, data }) => {
  if (origin === location.origin && data?.action === 'signed-out') waitingPage = ''
})

/** Whether the authorization server would sign the next person in as the last one. */
export const hasUnendedSession = () => waitingPage !== ''

/** The page that still has to be shown, if any, for whoever has a window for it. */
export function takeEndSessionPage() {
  const page = waitingPage
  waitingPage = ''
  return page
}

/**
 * Ends the person's sign-in at the authorization server, in a window that closes by itself: a browser's on our own
 * "/sign-out" page, a phone's when it is sent back. When a browser blocks the window, or it gets nowhere, the login page
 * sees to it with the next press. That page can also ask for it by `waits`.
 */
export function openEndSession(idToken: string, redirectUri: string, waits = false) {
  const query = `id_token_hint=${idToken}&post_logout_redirect_uri=${encodeURIComponent(redirectUri)}`
  waitingPage = `${AuthHttpClient.getBaseUrl()}/connect/endsession?${query}`
  if (waits) return
  const opened = openWindow(waitingPage, '_blank', windowFeatures({ hidden: true }))
  // A phone begins each sign-in without the cookies of the last session.
  if (opened && !useDevice().isDesktop) waitingPage = ''
}
