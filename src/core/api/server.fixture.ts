/*
 * Replaces the global fetch, so that tests run the client's own code up to the network, and
 * returns the spy for counting calls or scripting single replies.
 */
import { vi } from 'vitest'

export interface SentRequest {
  method: string
  url: string
  headers: Record<string, string>
  body?: string
}

interface ServerAnswer {
  status?: number
  body?: string | Blob
  headers?: Record<string, string>
}

/** Answers all that the client sends until the end of the test. */
export const serve = (answer: (request: SentRequest) => ServerAnswer | Promise<ServerAnswer>) =>
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, { method = '', headers, body } = {}) => {
    const given = await answer({ method, url: String(url), headers: Object(headers), body: body?.toString() })
    // The same object gives the body and the options; without a status, Response takes 200.
    return new Response(given.body, given)
  })

export const JSON_TYPE = { 'content-type': 'application/json; charset=utf-8' }
