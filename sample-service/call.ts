import type { Clock } from './conditions.ts'
import type { Account, Fleet } from './fleet.ts'
import { Refusal } from './http.ts'
import type { Query, Row } from './query.ts'

/** One request for data, by a person who is signed in. */
export interface Call {
  fleet: Fleet
  account: Account
  clock: Clock
  /** The address of the request. */
  url: URL
  query: Query
  body: unknown
  /** Answers another address of this API for the same person. */
  follow: (address: string) => Promise<Response>
  /** What stood in the named places of the path. */
  place: Record<string, string>
}

/** What the address says beside the query, under its name in any letter case. */
export const parameter = ({ url }: Call, name: string) =>
  [...url.searchParams].find(([given]) => given.toLowerCase() === name.toLowerCase())?.[1]

export const asRecord = (body: unknown): Row => {
  if (typeof body === 'object' && body !== null && !Array.isArray(body)) return { ...body }
  throw new Refusal(400, 'The request holds no record.')
}

export const asRecords = (body: unknown) => {
  if (Array.isArray(body)) return body.map(asRecord)
  throw new Refusal(400, 'The request holds no list.')
}
