import { vi } from 'vitest'
import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import { answer } from '../../core/api/answer.fixture'
import type { DataRecord } from '../../core/types'
import type { BoardColumn, BoardKind } from './boardKind'
import { idsOf, type Place, targetAt } from './drops'

/**
 * Drops a tile of each column on every cell and tile of its row. Answers with those that are taken, as "from > to", and
 * with what the service is then asked for. In the row 1, the record of the n-th column has the key n.
 */
export async function tryDrops(kind: BoardKind, record: DataRecord = {}) {
  const asked: string[] = []
  const send = (method: string) => async (url: string) => {
    asked.push(`${method} ${url.replace(/^.*\/workboard\/|operation=[^&]*&?/g, '')}`)
    return answer<never[]>([])
  }
  vi.spyOn(ApiHttpClient, 'post').mockImplementation(send('POST') as typeof ApiHttpClient.post)
  vi.spyOn(ApiHttpClient, 'put').mockImplementation(send('PUT') as typeof ApiHttpClient.put)

  const row = { [kind.rowKey]: 1 }
  const tileIn = (column: BoardColumn) => {
    return { row, column, record: { ...record, [column.tile?.key ?? '']: kind.columns.indexOf(column) } }
  }
  const columns = kind.columns.filter(({ tile }) => tile)
  const drops: Record<string, string> = {}
  for (const from of columns) {
    for (const to of columns) {
      const places: [string, Place][] = [
        [to.field, { row, column: to }],
        [`a tile in ${to.field}`, tileIn(to)],
      ]
      for (const [name, place] of places) {
        const target = targetAt(kind, place, tileIn(from))
        if (!target || (place.record && !target.record)) continue
        await target.drop.request(idsOf(kind, tileIn(from), target), { page: 1 })
        drops[`${from.field} > ${name}`] = asked.pop() ?? ''
      }
    }
  }
  return drops
}
