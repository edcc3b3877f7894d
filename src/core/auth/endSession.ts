import { CookieStorage } from '../browser/storage'
import { deployment } from '../deployment'
import { openWindow } from '../phone/windows'
import { AuthHttpClient } from './AuthHttpClient'
import { windowFeatures } from './windowFeatures'

const KEY = 'lastSessionMayGoOn'

/**
 * The last person's session at the authorization server, which would sign the next one in as them. Its end is out of our
 * hands: the server may ask "Do you want to sign out?", and sends people back here whatever they answer. So from the
 * first sign-out on this device, or the first refusal, it is asked to find out who is there.
 */
export const lastSession = {
  mayGoOn: () => CookieStorage.get(KEY) !== null,
  expectEnd: () => CookieStorage.set(KEY, true),
}

/**
 * Ends the person's session at the authorization server, in a window that closes by itself: a browser's on our own
 * "/sign-out" page, a phone's when it is sent back.
 */
export function openEndSession(idToken: string | undefined, redirectUri: string) {
  lastSession.expectEnd()
  const who = idToken ? `id_token_hint=${idToken}` : `client_id=${deployment.clientId}`
  const query = `${who}&post_logout_redirect_uri=${encodeURIComponent(redirectUri)}`
  const address = `${AuthHttpClient.getBaseUrl()}/connect/endsession?${query}`
  openWindow(address, '_blank', windowFeatures({ hidden: true }))
}
