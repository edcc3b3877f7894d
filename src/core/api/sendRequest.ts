import type { ApiResponse, DataValue } from '../types'

export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  /** The address of the server. A token never follows a path that names another one. */
  baseUrl: string
  path: string
  headers: Record<string, string>
  body?: string
  /** "blob" for a file; otherwise the answer is a text. */
  responseType?: 'blob'
  /** After how many milliseconds to give up, if ever. */
  timeout?: number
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
  const { baseUrl, path, method, headers, body, responseType, timeout } = request
  try {
    const answer = await fetch(`${baseUrl.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`, {
      method,
      headers,
      body,
      signal: timeout ? AbortSignal.timeout(timeout) : undefined,
    })
    const data = await (responseType === 'blob' ? answer.blob() : answer.text())
    return { status: answer.status, headers: Object.fromEntries(answer.headers), data }
  } catch (failure) {
    throw new Error('The service could not be reached. Please check your connection.', { cause: failure })
  }
}

/** The server was given up on, and may still go on. */
export const isTooLate = ({ cause }: Error) => cause instanceof DOMException && cause.name === 'TimeoutError'

export const isSuccess = ({ status }: ApiResponse) => status >= 200 && status < 300

/** What a body says, or the text itself if it isn't JSON: servers on the way answer in words of their own. */
export function readJson(text: string): DataValue {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
