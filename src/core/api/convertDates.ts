import { convertToDateObject, convertToUtcDateTimeString } from '../dates'
import type { DataValue } from '../types'
import { isRecord } from '../values'

const dateTime = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?(Z|[+-]\d.*)?$/
/** The times in a query's conditions are no record's: without a zone they are local, and with one they keep it. */
const isCondition = (record: object) => 'field' in record && 'operator' in record
const isValid = (date: Date) => !Number.isNaN(date.getTime())

/**
 * A copy of a body whose records hold dates as texts. A copy, because the body may be the record on the screen. Dates that
 * stand in a list by themselves stay as they are.
 */
export function datesToTexts(body: unknown): unknown {
  if (Array.isArray(body)) return body.map(datesToTexts)
  if (Object.prototype.toString.call(body) !== '[object Object]' || isCondition(body as object)) return body

  const convert = (value: unknown) =>
    value instanceof Date && isValid(value) ? convertToUtcDateTimeString(value) : datesToTexts(value)
  return Object.fromEntries(Object.entries(body as object).map(([name, member]) => [name, convert(member)]))
}

/**
 * Puts a date in the place of each text that names one, in all records of an answer; not in a copy, for an answer can hold
 * a hundred thousand of them. Texts that stand in a list by themselves stay as they are.
 */
export function textsToDates(answer: DataValue) {
  if (Array.isArray(answer)) answer.forEach(textsToDates)
  else if (isRecord(answer) && !isCondition(answer)) {
    for (const name of Object.keys(answer)) {
      const member = answer[name]
      if (typeof member !== 'string') textsToDates(member)
      else if (dateTime.test(member)) {
        const date = convertToDateObject(member)
        if (isValid(date)) answer[name] = date
      }
    }
  }
}
