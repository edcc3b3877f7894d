import type { CardParameters } from './types'

/** The key of the record that the card is about. An address may hold anything in its place. */
export function contentIdOf(parameters?: CardParameters | null) {
  const contentId: unknown = parameters?.contentId
  return typeof contentId === 'number' && Number.isSafeInteger(contentId) && contentId > 0 ? contentId : undefined
}
