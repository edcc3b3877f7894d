import { session } from '../auth/session'
import { uuid4 } from '../ids'
import { PATIENCE } from '../inTime'
import { tellIfLate } from '../lateness'
import type { ApiResponse, DataValue } from '../types'
import { apiUrl } from './apiUrl'
import { datesToTexts, textsToDates } from './convertDates'
import { LostAnswer } from './LostAnswer'
import { takeOrSend } from './readAhead'
import { type HttpRequest, isSuccess, isTooLate, readJson, sendRequest } from './sendRequest'

export interface ApiOptions {
  /** "blob" for a file. */
  responseType?: 'blob'
  headers?: Record<string, string>
  /** The service works the answer out anew for each question. Asked again, it would only begin anew. */
  takesLong?: boolean
}

/** Only reads end with whoever has asked. */
type SendOptions = ApiOptions & Pick<HttpRequest, 'unwanted'>

const UNREADABLE = "The service sent an answer that can't be read."
/** With these, a server on the way has given up on the service, which may go on. */
const GIVEN_UP = [502, 504]

/** After how many milliseconds a read that has brought nothing is sent again. */
const SEND_AGAIN = 15_000
/** Where every answer `takesLong`: figures, reports, and what the importer does with a whole file. */
const TAKES_LONG = /^\/*(analytics|accounting\/costsummary|reports|importer\/imports\/(?!get))/i
/** Until the line is there again that has just broken, in milliseconds. */
const MOMENT = 1_000

/** How long the answer to a change may take, in milliseconds. A slow line needs more for what is long, as a picture. */
const patienceFor = (body = '', takesLong: boolean) => (takesLong ? 10 * PATIENCE : 0.95 * PATIENCE + body.length / 10)

let baseUrl = apiUrl(location)

/** Found out by the first request: it takes a slow phone a tenth of a second, for which the sign-in page need not wait. */
let timeZone: string | undefined

/** A read changes nothing: when its answer gets lost, it is sent once more. */
async function read(request: Omit<HttpRequest, 'timeout'>, takesLong: boolean) {
  try {
    return await sendRequest({ ...request, timeout: takesLong ? PATIENCE : SEND_AGAIN })
  } catch (failure) {
    const isLate = isTooLate(failure)
    // Without any connection people need not wait to be told.
    if (!navigator.onLine || request.unwanted?.aborted || (isLate && takesLong)) throw failure
    if (!isLate) await new Promise((resolve) => setTimeout(resolve, MOMENT))
    return sendRequest({ ...request, timeout: PATIENCE - SEND_AGAIN })
  }
}

async function exchange<Data>(
  method: HttpRequest['method'],
  path: string,
  { responseType, headers, unwanted, takesLong = responseType === 'blob' || TAKES_LONG.test(path) }: SendOptions = {},
  body?: unknown,
): Promise<ApiResponse<Data>> {
  const token = session.accessToken()
  const ownHeaders = {
    'Content-Type': 'application/json',
    Accept: 'application/json',
    'Http-Transmission-Id': uuid4(),
    Timezone: (timeZone ??= Intl.DateTimeFormat().resolvedOptions().timeZone),
    UTCTimezoneOffset: String(-new Date().getTimezoneOffset()),
  }
  const isChange = method !== 'GET'
  const text = toJson(path, body)
  // Without any connection nothing has left the device.
  const mayArrive = isChange && navigator.onLine
  const sendAs = (token: string | null) => {
    const allHeaders = { ...ownHeaders, ...(token && { Authorization: `Bearer ${token}` }), ...headers }
    const request = { method, baseUrl, path, headers: allHeaders, body: text, responseType }
    if (!isChange) return read({ ...request, unwanted }, takesLong)
    return sendRequest({ ...request, timeout: patienceFor(text, takesLong) }).catch((failure) => {
      if (!mayArrive) throw failure
      throw new LostAnswer(
        isTooLate(failure) ? 'The service does not answer.' : 'The connection to the service was lost.',
      )
    })
  }
  let answer = await sendAs(token)
  if (answer.status === 401 && token) {
    // The token may only have run out, say while the device was asleep. Nothing was read or stored.
    const renewed = await session.renewToken(token)
    if (renewed) answer = await sendAs(renewed)
  }
  const type = answer.headers['content-type'] ?? ''
  const isJson = type.includes('json')

  if (answer.status === 401) throw new Error('Your sign-in is no longer valid.')
  if (!isSuccess(answer)) {
    // The reason stands in the answer, also where a file was asked for.
    const { data } = answer
    const reason = isJson ? readJson(typeof data === 'string' ? data : await data.text()) : data
    if (isChange && GIVEN_UP.includes(answer.status) && typeof reason === 'string') {
      throw new LostAnswer('The service did not answer in time.')
    }
    throw { ...answer, data: reason }
  }

  if (answer.data && typeof answer.data === 'string') {
    // A page comes from something on the way, such as a network that wants a sign-in: nothing was read or stored.
    if (type.includes('html')) throw new Error(UNREADABLE)
    if (isJson) textsToDates((answer.data = readAnswer(answer.data, isChange)))
  }
  return answer
}

function readAnswer(text: string, isChange: boolean): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw isChange ? new LostAnswer(UNREADABLE) : new Error(UNREADABLE)
  }
}

/** The body as it is sent; nothing for none. */
function toJson(path: string, body: unknown) {
  try {
    return JSON.stringify(datesToTexts(body))
  } catch (failure) {
    console.error(`Request data of ${path.split('?')[0]} is not JSON`)
    throw failure
  }
}

const send = <Data>(...request: Parameters<typeof exchange>) => tellIfLate(exchange<Data>(...request))

/**
 * The one way to the service's REST API. Resolves with an `ApiResponse`; rejects with the service's answer, or with an
 * error that has only a message when there was none or the session has ended.
 */
export const ApiHttpClient = {
  get: <Data = DataValue>(url: string, options?: ApiOptions) =>
    takeOrSend(url, (unwanted) => send<Data>('GET', url, { ...options, unwanted })),
  post: <Data = DataValue>(url: string, body?: unknown, options?: ApiOptions) => send<Data>('POST', url, options, body),
  put: <Data = DataValue>(url: string, body?: unknown, options?: ApiOptions) => send<Data>('PUT', url, options, body),
  delete: <Data = DataValue>(url: string, options?: ApiOptions) => send<Data>('DELETE', url, options),

  getBaseUrl: () => baseUrl,
  setBaseUrl(url: string) {
    baseUrl = url
  },
}
