import type { createService } from './service.ts'
import { sign } from './tokens.ts'

const host = 'fleet.localhost'

/** Sends requests for data as a person who has signed in. */
export const callerOf = (service: ReturnType<typeof createService>, username: string) => {
  const headers = {
    authorization: `Bearer ${sign({ use: 'access', username, fleet: host }, 3600)}`,
    timezone: 'America/Chicago',
  }
  return async (method: string, path: string, { body, query }: { body?: unknown; query?: object } = {}) => {
    const address = new URL(`http://${host}:5173/api/${path}`)
    if (query) address.searchParams.set('operation', Buffer.from(JSON.stringify(query)).toString('base64'))
    const answer = await service(new Request(address, { method, headers, body: JSON.stringify(body) }))
    // Its own json() would make lists of another realm, which no test takes for an Array.
    const data = JSON.parse(await answer.text())
    return { status: answer.status, total: answer.headers.get('vantrel-total-count'), data }
  }
}
