import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import type { Entity, Template } from '../../core/types'

/** The template of an entity that has exactly one, so that nobody is asked for it. */
export async function onlyTemplate({ entityId }: Entity): Promise<Template | undefined> {
  const { data, headers } = await ApiService.fetchItemList<Template[]>('entities', 'templates', {
    page: 1,
    amount: 1,
    filter: allOf(equals('entityId', entityId)),
  })
  return Number(headers['vantrel-total-count']) === 1 ? data[0] : undefined
}
