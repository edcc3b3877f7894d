/*
 * Translates between Node's HTTP objects and the web-standard Request and Response, and builds the
 * common kinds of answer. An incoming message becomes a Request through toRequest, and a Response
 * goes back out through send. An error thrown in between can be given to failure, which answers a
 * Refusal with its own status and words, and logs what it does not recognise as a 500.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'

/** A refusal that the caller is told about. Everything else that is thrown is a fault of the service. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    /** Words for the person, or the messages of each field. */
    readonly reason: string | Record<string, string[]>,
  ) {
    super(typeof reason === 'string' ? reason : 'The record is not valid.')
  }
}

/**
 * JSON.stringify gives no text at all for undefined, so a missing body is sent as null.
 */
export const json = (body: unknown, status = 200, headers: Record<string, string> = {}) =>
  new Response(JSON.stringify(body ?? null), { status, headers: { 'content-type': 'application/json', ...headers } })

export const page = (body: string, status = 200) =>
  new Response(body, { status, headers: { 'content-type': 'text/html; charset=utf-8' } })

export const failure = (error: unknown) => {
  if (error instanceof Refusal) {
    return json(typeof error.reason === 'string' ? { friendlyMessage: error.reason } : error.reason, error.status)
  }
  // Thrown by decodeURIComponent for a broken escape such as "%E0%A4%A"; answered as an unknown
  // address and not logged.
  if (error instanceof URIError) return json({ friendlyMessage: 'The service can not read this address.' }, 404)
  console.error(error)
  const developerMessage = error instanceof Error ? error.message : String(error)
  return json({ friendlyMessage: 'The service could not do this.', developerMessage }, 500)
}

export const toRequest = async (incoming: IncomingMessage) => {
  const { method = 'GET', headers, url } = incoming
  // A Request needs an absolute address, and its constructor throws if GET or HEAD comes with a
  // body.
  return new Request(`http://${headers.host}${url}`, {
    method,
    headers: Object.entries(headers).map(([name, value]): [string, string] => [name, String(value)]),
    body: method === 'GET' || method === 'HEAD' ? undefined : await buffer(incoming),
  })
}

export const send = async (response: Response, outgoing: ServerResponse) => {
  outgoing.statusCode = response.status
  response.headers.forEach((value, name) => outgoing.setHeader(name, value))
  outgoing.end(Buffer.from(await response.arrayBuffer()))
}
