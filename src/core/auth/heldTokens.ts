import { SecretStore } from '../phone/secretStore'
import { JWT } from './JWT'
import type { TokenInfo } from './TokenClient'

interface HeldTokens {
  info: TokenInfo
  expiresAt: number
  username: string
}

/** Tokens as this device holds them over restarts, of one person. */
export const heldTokens = {
  async read(): Promise<HeldTokens | null> {
    const text = await SecretStore.get('tokenInfo')
    if (!text) return null
    try {
      const info: TokenInfo = JSON.parse(text)
      const expiresAt = Number(await SecretStore.get('tokenInfoExpiresAt'))
      return { info, expiresAt, username: usernameOf(info.access_token) }
    } catch {
      // The parser's own words would quote the tokens.
      console.error('The stored sign-in is not readable.')
      return null
    }
  },

  write: (info: TokenInfo, expiresAt: number) =>
    Promise.all([
      SecretStore.set('tokenInfo', JSON.stringify(info)),
      SecretStore.set('tokenInfoExpiresAt', String(expiresAt)),
    ]).catch((error) => console.error('This sign-in will not outlast the page.', error)),

  remove: () => Promise.all([SecretStore.remove('tokenInfo'), SecretStore.remove('tokenInfoExpiresAt')]),
}

export const usernameOf = (token: string): string => new JWT(token).payload.username.toLowerCase()

/**
 * When a token that has just arrived runs out, in milliseconds since 1970. Its own claims go by the clock of the server,
 * which says nothing about that of this device.
 */
export function expiryOf({ access_token, expires_in }: TokenInfo) {
  const { exp, iat, nbf } = new JWT(access_token).payload
  const issued = iat ?? nbf ?? Date.now() / 1000
  return Date.now() + (expires_in ?? exp - issued) * 1000
}

/**
 * One tab after the other: a refresh token may be good for one use, so the second tab has to find what the first one
 * got for it.
 */
export const inTurn = (run: () => Promise<void>) =>
  // Browsers offer no locks on plain http outside localhost.
  navigator.locks ? navigator.locks.request('tokenInfo', run) : run()
