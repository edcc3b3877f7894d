import type { DataRecord } from '../../core/types'
import type { TileKind } from './boardKind'

/** Tells a tile from those of other kinds, too. */
export const tileId = ({ key }: TileKind, record: DataRecord) => `${key}-${record[key]}`
