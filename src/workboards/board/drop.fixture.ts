import { vi } from 'vitest'
import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import { answer } from '../../core/api/answer.fixture'
import type { DataRecord } from '../../core/types'
import type { BoardKind } from './boardKind'
import { idsOf, targetAt } from './drops'

const rowId = 12

/**
 * What a drop asks the service for, as "POST CreateSomething?someId=1": from a column into a cell of the same row, or
 * onto a tile there. The dragged record has the key 1, the one below it 2, and the row 12.
 */
export async function requestOf(
  kind: BoardKind,
  from: string,
  to: string,
  isOntoTile = false,
  dragged: DataRecord = {},
) {
  const row = { [kind.rowKey]: rowId }
  const place = (field: string, id: number, record: DataRecord = {}) => {
    const column = kind.columns.find((column) => column.field === field)
    if (!column?.tile) throw new Error(`${field} has no tiles.`)
    return { row, column, record: { [column.tile.key]: id, ...record } }
  }
  const tile = place(from, 1, dragged)
  const below = place(to, 2)
  const target = targetAt(kind, isOntoTile ? below : { row, column: below.column }, tile)
  if (!target) return undefined
  if (target.drop.asksFirst?.(tile.record)) return 'asks first'

  const sent: string[] = []
  for (const method of ['post', 'put'] as const) {
    vi.spyOn(ApiHttpClient, method).mockImplementation(async (path) => {
      sent.push(
        `${method.toUpperCase()} ${path
          .split('/')
          .at(-1)
          ?.replace(/[?&]operation=[^&]*/, '')}`,
      )
      return answer([])
    })
  }
  await target.drop.request(idsOf(kind, tile, target), {})
  return sent.join()
}
