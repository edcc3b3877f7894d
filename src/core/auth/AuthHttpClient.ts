import { isSuccess, readJson, sendRequest } from '../api/sendRequest'
import type { ApiResponse, DataValue } from '../types'
import { AuthConfig } from './AuthConfig'

/** A server that never answers must keep nobody from signing out. */
const PATIENCE = 20_000
const headers = { 'Content-Type': 'application/x-www-form-urlencoded', Accept: 'application/json' }

let baseUrl = AuthConfig.getAuthUrl()

export const AuthHttpClient = {
  /** What the server said with its last refusal. */
  refusal: undefined as DataValue,

  /** Sends a form. A refusal resolves with nothing. */
  async post<Data = DataValue>(path: string, body: string): Promise<ApiResponse<Data> | undefined> {
    const answer = await sendRequest({ method: 'POST', baseUrl, path, headers, body, timeout: PATIENCE })
    answer.data = readJson(answer.data)

    if ([400, 401, 403].includes(answer.status)) {
      AuthHttpClient.refusal = answer.data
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
