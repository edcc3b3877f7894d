import { isSuccess, readJson, sendRequest } from '../api/sendRequest'
import type { ApiResponse, DataValue } from '../types'
import { AuthConfig } from './AuthConfig'
import { session } from './session'

/** A server that never answers must keep nobody from signing out. */
const PATIENCE = 20_000
const headers = { 'Content-Type': 'application/x-www-form-urlencoded', Accept: 'application/json' }

let baseUrl = AuthConfig.getAuthUrl()

export const AuthHttpClient = {
  /** What the server said with its last refusal. */
  refusal: undefined as DataValue,

  /** Sends a form. A refusal (400 or 403) ends the session that was held and resolves with nothing. */
  async post<Data = DataValue>(path: string, body: string): Promise<ApiResponse<Data> | undefined> {
    const token = session.accessToken()
    const answer = await sendRequest({ method: 'POST', baseUrl, path, headers, body, timeout: PATIENCE })
    answer.data = readJson(answer.data)

    if (answer.status === 400 || answer.status === 403) {
      AuthHttpClient.refusal = answer.data
      // A late refusal of a former session must not end the new one.
      if (token === session.accessToken()) session.signOut().catch(console.error)
      return undefined
    }
    if (!isSuccess(answer)) throw answer
    return answer
  },

  getBaseUrl: () => baseUrl,
  setBaseUrl(url: string) {
    baseUrl = url
  },
}
