import type { QueryOperation } from '../../core/types'

/** The assets that are on offer, as a filter has left them. */
export interface ShownAssets {
  /** Finds them. */
  query: QueryOperation
  /** Where it is known. */
  count?: number
  /** Otherwise these are all that there are. */
  isFiltered: boolean
}
