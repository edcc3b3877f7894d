import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { equals } from '../core/api/query'
import { analyticsOperation } from './analyticsOperation'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 2, 31) }))
afterEach(() => void vi.useRealTimers())

const year = equals('year', 2026)
const month = equals('month', 3)
const cost = equals('cost', 0)
const years = { logic: 'or', filters: [equals('year', 2024), equals('year', 2025)] }

it.each([
  ['the current month', { currentYear: true, currentMonth: true }, undefined, [year, month]],
  ['no month without its year', { currentMonth: true }, undefined, []],
  ['what the opener adds, first', { currentYear: true }, { filters: [cost] }, [cost, year]],
  [
    'the year that was asked for',
    { currentYear: true, currentMonth: true },
    { operation: { filter: { filters: [equals('year', 2020)] } } },
    [equals('year', 2020), month],
  ],
  ['a choice of years', { currentYear: true }, { operation: { filter: years }, filters: [cost] }, [years, cost]],
])('asks for %s', (_, view, parameters, filters) => {
  const own = { data: { service: 'analytics', resource: 'costs', operation: {} } }
  expect(analyticsOperation({ ...own, ...view }, parameters).filter).toEqual({ logic: 'and', filters })
})
