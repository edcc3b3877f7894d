import { constants } from '../../core/constants'
import { readDate } from '../../core/dates'
import { dateTime } from '../../core/filters'
import type { DataValue } from '../../core/types'

interface Rule {
  /** Whether the value breaks the rule with this operand. */
  isBroken: (value: DataValue, operand: DataValue) => boolean
  /** Gets the operand as people read it. */
  message: (operand: string) => string
  /** An empty value, 0 and false included, is not checked. */
  skipsEmpty?: boolean
}

const { RuleOperators } = constants
const { MAXIMUM, MINIMUM, MAXIMUM_DECIMAL_PLACES } = RuleOperators.Number
const { DATE_MINIMUM, DATE_MAXIMUM } = RuleOperators.Date
const { STRING_MIN_LENGTH, STRING_MAX_LENGTH, STRING_CONTAINS, STRING_STARTS_WITH, STRING_ENDS_WITH } =
  RuleOperators.String

export const validationRules: Record<string, Rule | undefined> = {
  [RuleOperators.EQUALS]: {
    isBroken: (value, operand) => !readings(operand).includes(value),
    message: (operand) => `Not equal to '${operand}'`,
    skipsEmpty: true,
  },
  [RuleOperators.DOES_NOT_EQUAL]: {
    isBroken: (value, operand) => readings(operand).includes(value),
    message: (operand) => `Should not be equal to '${operand}'`,
    skipsEmpty: true,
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
    message: () => 'Invalid value selected',
  },
  [RuleOperators.SUPPRESSED_VALUE]: {
    isBroken: (value, operand) => chosen(value).some(isAmong(operand)),
    message: () => 'Invalid value selected',
  },
  [RuleOperators.READ_ONLY]: { isBroken: () => false, message: () => '' },
}

/** A day lasts until midnight, any other date is an instant. */
const endOf = (date: DataValue) =>
  /^\d{4}-\d{2}-\d{2}$/.test(date) ? new Date(`${date}T23:59:59.999`) : readDate(date)

/** What the message says when the value breaks the rule. Operands may be the JSON text of what they stand for. */
export function checkRule({ isBroken, message, skipsEmpty }: Rule, value: DataValue, ruleValue: DataValue) {
  if (skipsEmpty && !value) return null

  const read = fromJson(ruleValue)
  const operand = typeof read === 'string' ? read : ruleValue
  if (!isBroken(value, operand)) return null
  return message(operand instanceof Date ? dateTime(operand) : String(operand))
}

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
