import { ApiService } from '../../core/api/ApiService'
import { allOf } from '../../core/api/query'
import { localDateTimeText } from '../../core/dates'
import type { DataRecord, QueryOperation } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { statusPoints } from './compliance'

/** What was due within a year before today. */
export function lastYear(): QueryOperation {
  const date = new Date()
  date.setFullYear(date.getFullYear() - 1)
  return { filter: allOf({ field: 'date', operator: 'gt', value: localDateTimeText(date).slice(0, 10) }) }
}

/** How the preventive maintenance of each month went. */
export function usePmStatus(query = lastYear()) {
  return useAnswer(async () => {
    const { data } = await ApiService.fetchItemList<DataRecord[]>('analytics', 'pmstatuscountbyasset', query)
    return statusPoints(data)
  })
}
