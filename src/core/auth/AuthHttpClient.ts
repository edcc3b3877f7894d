import axios from 'axios'
import { isSuccess, sendRequest } from '../api/sendRequest'
import type { ApiResponse, DataValue } from '../types'
import { AuthConfig } from './AuthConfig'
import { session } from './session'

/** The configured axios instance. Calls go through `AuthHttpClient`. */
export const authHttp = axios.create({
  baseURL: AuthConfig.getAuthUrl(),
  allowAbsoluteUrls: false,
  // A server that never answers must keep nobody from signing out.
  timeout: 20_000,
  validateStatus: () => true,
})

export const AuthHttpClient = {
  /** What the server said with its last refusal. */
  refusal: undefined as DataValue,

  /** Sends a form. A refusal (400 or 403) ends the session that was held and resolves with nothing. */
  async post<Data = DataValue>(url: string, form: string): Promise<ApiResponse<Data> | undefined> {
    const token = session.accessToken()
    const answer = await sendRequest(authHttp, { method: 'POST', url, data: form })

    if (answer.status === 400 || answer.status === 403) {
      AuthHttpClient.refusal = answer.data
      // A late refusal of a former session must not end the new one.
      if (token === session.accessToken()) session.signOut().catch(console.error)
      return undefined
    }
    if (!isSuccess(answer)) throw answer
    return answer
  },

  getBaseUrl: () => authHttp.defaults.baseURL ?? '',
  setBaseUrl(url: string) {
    authHttp.defaults.baseURL = url
  },
}
