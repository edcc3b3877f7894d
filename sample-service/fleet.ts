import type { Card } from './definitions/card.ts'
import type { Kind } from './definitions/kind.ts'
import { createRecords } from './records.ts'
import { rightsOf, userNamed } from './rights.ts'

/** What a test can make go wrong. */
export interface Behaviour {
  /** Seconds until an access token expires, if not an hour. */
  tokenLifetime?: number
  /** Milliseconds before each answer. */
  delay?: number
  refuseSignIn?: boolean
  /** The authorization server's pages and those that open them can't see each other. */
  isolatesSignIn?: boolean
  /** After a sign-out the authorization server sends nobody back. */
  keepsSignedOut?: boolean
  /** Phones get a plain browser, without the stand-in for the app. */
  withoutApp?: boolean
  /** Beginnings of paths without "/api/", each with the milliseconds before its answers. */
  slow?: Record<string, number>
  /** Beginnings of paths without "/api/", each with what becomes of its requests. */
  fail?: Record<string, Fault>
}

/** A status, a page where data is expected, no answer at all, or a service that says of itself that it is not well. */
type Fault = number | 'html' | 'silent' | 'unhealthy'

/** The authorization server of a fleet may stand under its own name, before that of the fleet. */
export const fleetName = (host: string) =>
  host
    .toLowerCase()
    .replace(/:\d+$/, '')
    .replace(/^authentication\./, '')

export const createFleet = (name: string, kinds: Kind[], cards: Card[]) => {
  const records = createRecords(kinds)

  const account = (username: string) => {
    const user = userNamed(username, records)
    const person = records.find('Person', user?.personId)
    return user && person && { user, person, personId: Number(user.personId), rights: rightsOf(user, records) }
  }
  const people = () =>
    records.all('User').map(({ username, personId }) => {
      const person = records.find('Person', personId)
      return {
        username: String(username),
        name: `${person?.firstName} ${person?.lastName}`,
        jobTitle: `${person?.jobTitle}`,
      }
    })
  const behaviour: Behaviour = {}
  /** The `jti` of the tokens that are no longer good. */
  const revoked = new Set<string>()
  return { name, cards, records, account, people, behaviour, revoked }
}

export type Fleet = ReturnType<typeof createFleet>
export type Account = NonNullable<ReturnType<Fleet['account']>>
