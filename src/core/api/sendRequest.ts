import type { ApiResponse, DataValue } from '../types'
import { NoAnswer, NotWanted } from './NoAnswer'

export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  /** The address of the server. A token never follows a path that names another one. */
  baseUrl: string
  path: string
  headers: Record<string, string>
  body?: string
  /** "blob" for a file; otherwise the answer is a text. */
  responseType?: 'blob'
  /** For how many milliseconds to wait for the answer, and then for more of it: a file may take minutes on a weak line. */
  timeout: number
  /** Says that nobody waits for the answer any more. */
  unwanted?: AbortSignal
}

/** What waits for an answer. */
const running = new Set<Promise<unknown>>()
/** How long it takes a slow phone to draw an answer and to ask on, in milliseconds. */
const PAUSE = 500

/** Resolves once no answer is waited for any more: until then, people wait for a screen. */
export async function whenQuiet() {
  do {
    await Promise.allSettled(running)
    await new Promise((resolve) => setTimeout(resolve, PAUSE))
  } while (running.size)
}

/** Sends a request, and resolves with whatever the server answers, refusals included. */
export function sendRequest(request: HttpRequest) {
  const answer = exchange(request).finally(() => running.delete(answer))
  running.add(answer)
  return answer
}

async function exchange(request: HttpRequest): Promise<ApiResponse> {
  const { baseUrl, path, method, headers, body, responseType, timeout, unwanted } = request
  if (unwanted?.aborted) throw new NotWanted()
  // Browsers ask a server six things at a time: what is never answered must not keep the others back for ever.
  const line = new AbortController()
  const hangUp = () => line.abort()
  unwanted?.addEventListener('abort', hangUp)
  let timer: ReturnType<typeof setTimeout> | undefined
  function waitOn() {
    clearTimeout(timer)
    timer = setTimeout(() => line.abort(new DOMException('Nothing has come', 'TimeoutError')), timeout)
  }
  try {
    waitOn()
    const answer = await fetch(`${baseUrl.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`, {
      method,
      headers,
      body,
      signal: line.signal,
      // The browser's cache would hold a request back for 20 seconds while an earlier one for the same is not answered.
      cache: 'no-store',
    })
    const parts = await allParts(answer, waitOn)
    const type = answer.headers.get('content-type') ?? ''
    const data = responseType === 'blob' ? new Blob(parts, { type }) : textOf(parts)
    return { status: answer.status, headers: Object.fromEntries(answer.headers), data }
  } catch (failure) {
    if (unwanted?.aborted) throw new NotWanted()
    throw new NoAnswer(undefined, { cause: line.signal.reason ?? failure })
  } finally {
    clearTimeout(timer)
    unwanted?.removeEventListener('abort', hangUp)
  }
}

/** What an answer holds, piece by piece as it arrives. */
async function allParts({ body }: Response, hasArrived: () => void) {
  const parts: Uint8Array<ArrayBuffer>[] = []
  const reader = body?.getReader()
  for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
    hasArrived()
    parts.push(part.value)
  }
  return parts
}

function textOf(parts: Uint8Array[]) {
  const decoder = new TextDecoder()
  return parts.map((part) => decoder.decode(part, { stream: true })).join('') + decoder.decode()
}

/** The server was given up on, and may still go on. */
export const isTooLate = (failure: unknown) =>
  failure instanceof NoAnswer && failure.cause instanceof DOMException && failure.cause.name === 'TimeoutError'

export const isSuccess = ({ status }: ApiResponse) => status >= 200 && status < 300

/** What a body says, or the text itself if it isn't JSON: servers on the way answer in words of their own. */
export function readJson(text: string): DataValue {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
