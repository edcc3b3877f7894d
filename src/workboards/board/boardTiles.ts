import type { DataRecord } from '../../core/types'
import type { BoardColumn, TileKind } from './boardKind'

/** The records of a row that stand in that column. */
export function recordsIn({ path, disposition }: BoardColumn, row: DataRecord): DataRecord[] {
  const records: DataRecord[] = (path && row[path]) || []
  return disposition ? records.filter(({ disposition: own }) => own?.dispositionName === disposition) : records
}

/** Tells a tile from those of other kinds, too. */
export const tileId = ({ key }: TileKind, record: DataRecord) => `${key}-${record[key]}`
