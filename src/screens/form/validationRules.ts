import { constants } from '../../core/constants'
import { readDate } from '../../core/dates'
import { date, dateTime, valueText } from '../../core/formats'
import type { DataValue } from '../../core/types'

interface Rule {
  /** Whether the value breaks the rule with this operand. */
  isBroken: (value: DataValue, operand: DataValue) => boolean
  /** Gets the operand as people read it. */
  message: (operand: string) => string
  /** An empty value, 0, false and an empty list included, is not checked. */
  skipsEmpty?: boolean
  /** The operand is a value that the field could have: its control may show it under a name. */
  comparesValues?: boolean
}

/** Answers undefined for what shows as it is, and an empty text for a value whose name isn't known. */
export type NameOf = (value: DataValue) => string | undefined

const INVALID = 'Invalid value selected'

const { RuleOperators } = constants
const { MAXIMUM, MINIMUM, MAXIMUM_DECIMAL_PLACES } = RuleOperators.Number
const { DATE_MINIMUM, DATE_MAXIMUM } = RuleOperators.Date
const { STRING_MIN_LENGTH, STRING_MAX_LENGTH, STRING_CONTAINS, STRING_STARTS_WITH, STRING_ENDS_WITH } =
  RuleOperators.String

export const validationRules: Record<string, Rule | undefined> = {
  [RuleOperators.EQUALS]: {
    isBroken: (value, operand) => !isEqual(value, operand),
    message: (operand) => `Not equal to '${operand}'`,
    skipsEmpty: true,
    comparesValues: true,
  },
  [RuleOperators.DOES_NOT_EQUAL]: {
    isBroken: isEqual,
    message: (operand) => `Should not be equal to '${operand}'`,
    skipsEmpty: true,
    comparesValues: true,
  },
  [RuleOperators.REQUIRED]: {
    isBroken: (value) => value === null || value === undefined || value === '',
    message: () => 'Required',
  },
  [MAXIMUM]: {
    isBroken: (value, operand) => value !== null && Number(value) > Number(operand),
    message: (operand) => `Must not be greater than ${operand}`,
  },
  [MINIMUM]: {
    isBroken: (value, operand) => value !== null && Number(value) < Number(operand),
    message: (operand) => `Must not be less than ${operand}`,
  },
  [MAXIMUM_DECIMAL_PLACES]: {
    isBroken: (value, operand) => (String(value).split('.')[1] ?? '').length > Number(operand),
    message: (operand) => `Must be less than ${operand} decimal places`,
    skipsEmpty: true,
  },
  [DATE_MINIMUM]: {
    isBroken: (value, operand) => readDate(value) < readDate(operand),
    message: (operand) => `Must not be earlier than ${operand}`,
    skipsEmpty: true,
  },
  [DATE_MAXIMUM]: {
    isBroken: (value, operand) => readDate(value) > endOf(operand),
    message: (operand) => `Must not be after ${operand}`,
    skipsEmpty: true,
  },
  [STRING_MIN_LENGTH]: {
    isBroken: (value, operand) => String(value).length < Number(operand),
    message: (operand) => `Must be at least ${operand} characters long`,
    skipsEmpty: true,
  },
  [STRING_MAX_LENGTH]: {
    isBroken: (value, operand) => String(value).length > Number(operand),
    message: (operand) => `Must not be more than ${operand} characters long`,
    skipsEmpty: true,
  },
  [STRING_CONTAINS]: {
    isBroken: (value, operand) => !String(value).includes(operand),
    message: (operand) => `Must contain "${operand}"`,
    skipsEmpty: true,
  },
  [STRING_STARTS_WITH]: {
    isBroken: (value, operand) => !String(value).startsWith(operand),
    message: (operand) => `Must start with "${operand}"`,
    skipsEmpty: true,
  },
  [STRING_ENDS_WITH]: {
    isBroken: (value, operand) => !String(value).endsWith(operand),
    message: (operand) => `Must end with "${operand}"`,
    skipsEmpty: true,
  },
  [RuleOperators.ALLOWED_VALUE]: {
    isBroken: (value, operand) => !chosen(value).every(isAmong(operand)),
    message: () => INVALID,
  },
  [RuleOperators.SUPPRESSED_VALUE]: {
    isBroken: (value, operand) => chosen(value).some(isAmong(operand)),
    message: () => INVALID,
  },
  [RuleOperators.READ_ONLY]: { isBroken: () => false, message: () => '' },
}

/** The service's own texts stay as they came in what was stored last. */
const isInstant = (value: DataValue) => value instanceof Date || /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}/.test(value)
const isDay = (date: DataValue) => /^\d{4}-\d{2}-\d{2}$/.test(date)

/** A day lasts until midnight, any other date is an instant. */
const endOf = (date: DataValue) => (isDay(date) ? new Date(`${date}T23:59:59.999`) : readDate(date))

/** What the message says when the value breaks the rule. Operands may be the JSON text of what they stand for. */
export function checkRule(rule: Rule, value: DataValue, ruleValue: DataValue, nameOf?: NameOf) {
  const { isBroken, message, skipsEmpty, comparesValues } = rule
  if (skipsEmpty && (!value || value.length === 0)) return null

  const read = fromJson(ruleValue)
  const operand = typeof read === 'string' ? read : ruleValue
  if (!isBroken(value, operand)) return null
  const name = comparesValues ? nameOf?.(read) : undefined
  if (name === '') return INVALID
  const isDate = isInstant(value) || isInstant(operand) || (isDay(value) && isDay(operand))
  return message(name ?? (isDate ? dateText(operand) : String(valueText(operand))))
}

const dateText = (value: DataValue) => (isDay(value) ? date : dateTime)(value) || String(value)

function fromJson(value: DataValue): DataValue {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}

/** "5" is a text, and the JSON text of a number. */
const readings = (value: DataValue): DataValue[] => [value, fromJson(value)]

/** Dates are equal at the same time, lists with the same members. */
function isEqual(value: DataValue, operand: DataValue): boolean {
  if (isInstant(value)) return readDate(value).getTime() === readDate(operand).getTime()
  if (!Array.isArray(value)) return readings(operand).includes(value)
  const members = new Set([fromJson(operand)].flat())
  return members.size === value.length && value.every((one) => members.has(one))
}

/** The readings of each value that is chosen. */
function chosen(value: DataValue): DataValue[][] {
  if (value === '') return []
  const values = fromJson(value)
  return Array.isArray(values) ? values.map((one) => [one]) : [readings(value)]
}

function isAmong(operand: DataValue) {
  const values = [fromJson(operand)].flat()
  return (readings: DataValue[]) => readings.some((reading) => values.includes(reading))
}
