import type { Call } from '../call.ts'
import type { Records } from '../records.ts'
import type { Card } from './card.ts'
import type { Kind } from './kind.ts'

/** By method and path, as "POST maintenance/workrequests/create". */
export type Actions = Record<string, (call: Call) => unknown>

type Fill = (records: Records, cards: Card[]) => void

/** What one feature brings along. A room is its features joined, and the service is its rooms joined. */
export interface Feature {
  kinds?: Kind[]
  cards?: Card[]
  /** Requests that do more than read or store a record. */
  actions?: Actions
  /** Adds first records. They may lean on those of the features before. */
  fill?: Fill
  /** Adds first records that lean on features further down, once all others are there. */
  fillLast?: Fill
}

export const join = (...features: Feature[]): Required<Feature> => ({
  kinds: features.flatMap(({ kinds = [] }) => kinds),
  cards: features.flatMap(({ cards = [] }) => cards),
  actions: Object.fromEntries(features.flatMap(({ actions = {} }) => Object.entries(actions))),
  fill: (...given) => features.forEach(({ fill }) => fill?.(...given)),
  fillLast: (...given) => features.forEach(({ fillLast }) => fillLast?.(...given)),
})
