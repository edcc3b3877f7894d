import axios, { type AxiosRequestConfig } from 'axios'
import { session } from '../auth/session'
import { uuid4 } from '../ids'
import type { ApiResponse, DataValue } from '../types'
import { apiUrl } from './apiUrl'
import { convertDates } from './convertDates'
import { isSuccess, sendRequest } from './sendRequest'

export interface ApiOptions {
  /** "blob" for a file. */
  responseType?: 'blob'
  headers?: Record<string, string>
}

const UNREADABLE = "The service sent an answer that can't be read."

/** The configured axios instance. Calls go through `ApiHttpClient`. */
export const http = axios.create({
  baseURL: apiUrl(location),
  // The token must never follow an address that leads to another server.
  allowAbsoluteUrls: false,
  headers: {
    'Content-Type': 'application/json',
    Accept: 'application/json',
    Timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    UTCTimezoneOffset: String(-new Date().getTimezoneOffset()),
  },
  // axios drops the content type of a request without a body, but the service reads it on each.
  transformRequest: [axios.defaults.transformRequest ?? [], (body: unknown) => body ?? null].flat(),
  transformResponse: (body: unknown) => body,
  validateStatus: () => true,
})

async function send<Data>(config: AxiosRequestConfig, options: ApiOptions = {}): Promise<ApiResponse<Data>> {
  const token = session.accessToken()
  const headers = {
    'Http-Transmission-Id': uuid4(),
    ...(token && { Authorization: `Bearer ${token}` }),
    ...options.headers,
  }
  const answer = await sendRequest(http, { ...config, ...options, headers })
  const type = answer.headers['content-type'] ?? ''
  const isJson = type.includes('json')

  if (answer.status === 401) {
    // Others may have been refused at the same time, and a late refusal may belong to a session that is over.
    if (token && token === session.accessToken()) session.signOut().catch(console.error)
    throw new Error('Your sign-in is no longer valid.')
  }
  if (!isSuccess(answer)) throw isJson ? { ...answer, data: await readRefusal(answer.data) } : answer

  if (answer.data && typeof answer.data === 'string') {
    // A page comes from something on the way, such as a network that wants a sign-in: nothing was read or stored.
    if (type.includes('html')) throw new Error(UNREADABLE)
    if (isJson) answer.data = convertDates(readJson(answer.data), 'incoming')
  }
  return answer
}

function readJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw new Error(UNREADABLE)
  }
}

/** The reason of a refusal, also where a file was asked for. */
async function readRefusal(body: string | Blob): Promise<unknown> {
  const text = typeof body === 'string' ? body : await body.text()
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** The body as it is sent. What can't be converted goes out as it stands. */
function outgoing(path: string, body: unknown) {
  try {
    return convertDates(body, 'outgoing')
  } catch {
    console.error(`Request data of ${path.split('?')[0]} is not JSON`)
    return body
  }
}

/**
 * The one way to the service's REST API. Resolves with an `ApiResponse`; rejects with the service's answer, or with an
 * error that has only a message when there was none or the session has ended.
 */
export const ApiHttpClient = {
  get: <Data = DataValue>(url: string, options?: ApiOptions) => send<Data>({ method: 'GET', url }, options),
  post: <Data = DataValue>(url: string, body?: unknown, options?: ApiOptions) =>
    send<Data>({ method: 'POST', url, data: outgoing(url, body) }, options),
  put: <Data = DataValue>(url: string, body?: unknown, options?: ApiOptions) =>
    send<Data>({ method: 'PUT', url, data: outgoing(url, body) }, options),
  delete: <Data = DataValue>(url: string, options?: ApiOptions) => send<Data>({ method: 'DELETE', url }, options),

  getBaseUrl: () => http.defaults.baseURL ?? '',
  setBaseUrl(url: string) {
    http.defaults.baseURL = url
  },
}
