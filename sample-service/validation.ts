import { type Clock, isNothing, operators } from './conditions.ts'
import { type Field, type Kind, ownFields } from './definitions/kind.ts'
import { Refusal } from './http.ts'
import type { Row } from './query.ts'

type Demand = (value: unknown, wanted: unknown, clock: Clock) => boolean

/** What each rule operator demands of a value. */
const demands: Record<string, Demand> = {
  Equals: operators.eq,
  NotEquals: operators.neq,
  AllowedValue: operators.in,
  SuppressedValue: (value, wanted, clock) => !operators.in(value, wanted, clock),
  NumericMaximum: operators.lte,
  NumericMinimum: operators.gte,
  NumericMaximumDecimalPlaces: (value, wanted) => (String(value).split('.')[1] ?? '').length <= Number(wanted),
  DateTimeMinimum: operators.gte,
  DateTimeMaximum: operators.lte,
  StringMinimumLength: (value, wanted) => String(value).length >= Number(wanted),
  StringMaximumLength: (value, wanted) => String(value).length <= Number(wanted),
  StringContains: operators.contains,
  StringStartsWith: operators.startswith,
  StringEndsWith: operators.endswith,
}

const complaint = (
  { title, to, required, readonly, rules = {} }: Field,
  value: unknown,
  old: unknown,
  clock: Clock,
) => {
  if (readonly && value !== old) return `${title} can not be changed.`
  const isEmpty = isNothing(value) || value === '' || (to !== undefined && value === 0)
  if (isEmpty) return required || ('Required' in rules && value === '') ? `${title} is required.` : undefined
  const isBroken = Object.entries(rules).some(([name, wanted]) => demands[name]?.(value, wanted, clock) === false)
  return isBroken ? `${title} is not valid.` : undefined
}

/** Refuses a record with a message for each field that is wrong. */
export const validate = (kind: Kind, row: Row, old: Row, clock: Clock) => {
  const complaints = ownFields(kind).flatMap(([name, field]) => {
    const text = complaint(field, row[name], old[name], clock)
    return text ? [[name, [text]]] : []
  })
  if (complaints.length) throw new Refusal(400, Object.fromEntries(complaints))
}
