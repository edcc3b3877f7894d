import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { equals } from '../core/api/query'
import type { CardParameters, QueryFilter } from '../core/types'
import type { AnalyticsDefinition } from '../core/views'
import { analyticsQuery } from './analyticsQuery'
import { readStartQuery } from './savedQueries/startQuery'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 2, 31) }))
afterEach(() => void vi.useRealTimers())

const year = equals('year', 2026)
const month = equals('month', 3)
const cost = equals('cost', 0)
const own = equals('category', 'Parts')
const years = { logic: 'or', filters: [equals('year', 2024), equals('year', 2025)] }

const asking = (...filters: QueryFilter['filters']) => ({ filter: { filters } })

it.each<
  [string, Partial<AnalyticsDefinition>, CardParameters | undefined, QueryFilter['filters'], QueryFilter['filters']]
>([
  ['the current month', { currentYear: true, currentMonth: true }, undefined, [own], [year, month]],
  ['no month without its year', { currentMonth: true }, undefined, [own], []],
  ['what the opener adds, first', { currentYear: true }, { filters: [cost] }, [own], [cost, year]],
  [
    'the year that was asked for',
    { currentYear: true, currentMonth: true },
    { operation: asking(equals('year', 2020), cost) },
    [cost],
    [equals('year', 2020), month],
  ],
  ['a choice of years', { currentYear: true }, { operation: { filter: years }, filters: [cost] }, [], [cost, years]],
  ['a year among others', {}, { operation: asking(equals('year', 2020)) }, [equals('year', 2020)], []],
  ['no year of a saved query', { currentYear: true }, { queryId: 3, operation: { filter: years } }, [own], [year]],
])('keeps to %s', async (_, view, parameters, replaceable, fixed) => {
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ queryId: 3, name: 'Parts' }))
  const data = { service: 'analytics', resource: 'costs', operation: asking(own) }
  const start = await readStartQuery(data.operation, parameters)
  const { defaultOperation, fixedConditions } = analyticsQuery({ data, ...view }, parameters, start)
  expect([defaultOperation.filter?.filters, fixedConditions]).toEqual([replaceable, fixed])
})
