import { deployment } from '../deployment'
import { AuthHttpClient } from './AuthHttpClient'

/** The token endpoint's answer, kept whole as it came. */
export interface TokenInfo {
  access_token: string
  /** Some servers give neither this nor an `id_token`. A refresh leaves out what stays as it is. */
  refresh_token?: string
  id_token?: string
  /** Seconds. */
  expires_in?: number
}

/** A form's fields in the given order. Only what would end or change a value is escaped. */
const form = (fields: Record<string, string>) =>
  Object.entries(fields)
    .map(([name, value]) => `${name}=${value.replace(/[%&+]/g, (char) => encodeURIComponent(char))}`)
    .join('&')

/** The requests to the authorization server. A refused one resolves with nothing. */
export const TokenClient = {
  setBaseUrl: AuthHttpClient.setBaseUrl,

  /** The verifier proves that the code was asked for here. */
  authenticate: (code: string, scope: string, redirectUri: string, verifier?: string) =>
    AuthHttpClient.post<TokenInfo>(
      'connect/token',
      form({
        grant_type: 'authorization_code',
        client_id: deployment.clientId,
        redirect_uri: redirectUri,
        scope,
        code,
        ...(verifier && { code_verifier: verifier }),
      }),
    ),

  refresh: (refreshToken: string) =>
    AuthHttpClient.post<TokenInfo>(
      'connect/token',
      form({ grant_type: 'refresh_token', client_id: deployment.clientId, refresh_token: refreshToken }),
    ),

  revokeToken: (clientId: string, token: string) =>
    AuthHttpClient.post('connect/revocation', form({ client_id: clientId, token })),
}
