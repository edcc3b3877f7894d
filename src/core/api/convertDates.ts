import { convertToDateObject, convertToUtcDateTimeString } from '../dates'

const dateTime = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?(Z|[+-]\d.*)?$/
const isValid = (date: Date) => !Number.isNaN(date.getTime())

const conversions = {
  outgoing: (value: unknown) => (value instanceof Date && isValid(value) ? convertToUtcDateTimeString(value) : value),

  incoming(value: unknown) {
    if (typeof value !== 'string' || !dateTime.test(value)) return value
    const date = convertToDateObject(value)
    return isValid(date) ? date : value
  },
}

/**
 * A copy of a body whose records hold dates as texts (outgoing) or as dates (incoming). A copy, because the body may be
 * the record on the screen. Texts and dates that stand in a list by themselves stay as they are, and so do files.
 */
export function convertDates(body: unknown, direction: keyof typeof conversions): unknown {
  if (Array.isArray(body)) return body.map((element) => convertDates(element, direction))
  if (Object.prototype.toString.call(body) !== '[object Object]') return body

  const convert = conversions[direction]
  return Object.fromEntries(
    Object.entries(body as object).map(([name, member]) => [name, convertDates(convert(member), direction)]),
  )
}
