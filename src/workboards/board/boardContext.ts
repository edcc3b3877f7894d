import type { InjectionKey } from 'vue'
import type { DataRecord } from '../../core/types'
import type { BoardColumn, BoardKind } from './boardKind'
import type { PlacedTile, Target } from './drops'

/** The board around its cells and tiles. */
export interface Board {
  readonly kind: BoardKind
  /** The columns on show. */
  readonly columns: BoardColumn[]
  /** The tile that is being dragged, and what letting go of it would do now. */
  readonly dragged?: PlacedTile
  readonly target?: Target
  /** What has been read for a tile that somebody looked at. */
  detailsOf: (record: DataRecord) => DataRecord | undefined
  /** Whether the details of a tile could not be read. */
  areLost: (record: DataRecord) => boolean
}

export const boardKey: InjectionKey<Board> = Symbol('board')
