import type { QueryOperation } from '../../core/types'

/** The assets that are on offer, as a filter has left them. */
export interface ShownAssets {
  /** Finds these assets. */
  query: QueryOperation
  /** How many there are, where that is known. */
  count?: number
  /** Otherwise these are all that there are. */
  isFiltered: boolean
}
