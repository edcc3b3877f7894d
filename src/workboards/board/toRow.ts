import type { DataRecord } from '../../core/types'
import { getObjectProperty } from '../../core/values'
import type { BoardKind } from './boardKind'

/** What the board shows of a record of the service: by column, its own value or the records that stand there. */
export function toRow({ rowKey, columns }: BoardKind, record: DataRecord) {
  const row: DataRecord = { [rowKey]: record[rowKey] }
  for (const { field, path, tile, disposition } of columns) {
    if (!tile) row[field] = getObjectProperty(record, path ?? field)
    else {
      const records: DataRecord[] = (path && record[path]) || []
      row[field] = disposition
        ? records.filter(({ disposition: held }) => held?.dispositionName === disposition)
        : records
    }
  }
  return row
}
