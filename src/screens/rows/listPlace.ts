import type { SavedQuery } from '../../core/savedQueries'
import type { CardParameters, QueryOperation } from '../../core/types'
import { deepCopy } from '../../core/values'

/** Where a person left a list for one of its records. */
export interface ListPlace {
  /** What tells it from other lists on the card. */
  list?: string
  row: number
  /** How far it was scrolled sideways, in pixels. */
  left?: number
  search?: string
  /** The query, unless it was the list's own. */
  operation?: QueryOperation
  savedQuery?: SavedQuery
  /** The person left the list to add a record. */
  isAdding?: boolean
  /** The row was opened: it showed beside the list, or the person left for it. */
  isOpen?: boolean
  /** What a card that is no list showed. */
  parameters?: CardParameters
}

/** Kept with the page in the browser's history, so that it is found on the way back, and only then. */
export function rememberPlace(place: ListPlace) {
  // A copy: the browser refuses reactive records.
  history.replaceState({ ...history.state, listPlace: deepCopy(place) }, '')
}

export function rememberedPlace(list?: string): ListPlace | undefined {
  const place: ListPlace | undefined = history.state?.listPlace
  return place?.list === list ? place : undefined
}

/** The saved query that a figure or chart of the page goes by is kept in the same way. A page may have several. */
export function rememberQuery(figure: string, queryId: number | null) {
  history.replaceState({ ...history.state, queryIds: { ...history.state?.queryIds, [figure]: queryId } }, '')
}

export const rememberedQuery = (figure: string): number | null | undefined => history.state?.queryIds?.[figure]

/** For another person, who has not left it there, and for whoever begins the card anew. */
export const forgetPlace = () =>
  history.replaceState({ ...history.state, listPlace: undefined, queryIds: undefined, figure: undefined }, '')
