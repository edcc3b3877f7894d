import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import type { DataRecord } from '../../core/types'

/** The part that comes back when this one is replaced, if there is one. */
export async function fetchCore(partId: number) {
  const ofPart = { filter: allOf(equals('coreOfId', partId)) }
  const { data } = await ApiService.fetchItemList<DataRecord[]>('inventory', 'parts', ofPart)
  return data.at(0)
}
