import type { CardParameters } from './types'

/** An address may hold anything in place of a key. */
const asKey = (value: unknown) =>
  typeof value === 'number' && Number.isSafeInteger(value) && value > 0 ? value : undefined

/** The key of the record that the card is about. */
export const contentIdOf = (parameters?: CardParameters | null) => asKey(parameters?.contentId)

/** The key of the record that this one belongs to. */
export const relatedKeyOf = (parameters?: CardParameters | null) => asKey(parameters?.relationshipEntityId)
