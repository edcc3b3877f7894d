/*
 * Checks that times in records are converted while those in query conditions are not, in both
 * directions.
 */
import { expect, it } from 'vitest'
import { datesToTexts, textsToDates } from './convertDates'

it('leaves the times of conditions alone: without a zone they are local', () => {
  const at = '2026-03-05T08:00:00'
  const answer = { at, operation: { filter: { filters: [{ field: 'created', operator: 'gt', value: at }] } } }
  textsToDates(answer)
  expect(answer.at).toEqual(new Date('2026-03-05T08:00:00Z'))
  expect(answer.operation.filter.filters[0].value).toBe(at)

  // A condition keeps its Date, which JSON then writes in UTC with milliseconds.
  const condition = { field: 'created', operator: 'gt', value: new Date('2026-03-05T14:00:00Z') }
  expect(JSON.stringify(datesToTexts([condition]))).toContain('2026-03-05T14:00:00.000Z')
})
