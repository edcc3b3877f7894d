import { constants } from '../../core/constants'
import type { DataValue } from '../../core/types'

const { RuleOperators } = constants
const { MAXIMUM, MINIMUM, MAXIMUM_DECIMAL_PLACES } = RuleOperators.Number
const { DATE_MINIMUM, DATE_MAXIMUM } = RuleOperators.Date
const { STRING_MIN_LENGTH, STRING_MAX_LENGTH, STRING_CONTAINS, STRING_STARTS_WITH, STRING_ENDS_WITH } =
  RuleOperators.String

/** The control for the value that a rule compares with. */
export interface RuleOperand {
  inputType: string
  /** Several can be chosen. */
  multiple?: boolean
}

const fixed: Record<string, string | undefined> = {
  [MAXIMUM]: 'InputNumber',
  [MINIMUM]: 'InputNumber',
  [MAXIMUM_DECIMAL_PLACES]: 'InputNumber',
  [STRING_MIN_LENGTH]: 'InputNumber',
  [STRING_MAX_LENGTH]: 'InputNumber',
  [DATE_MINIMUM]: 'InputDate',
  [DATE_MAXIMUM]: 'InputDate',
  [STRING_CONTAINS]: 'InputText',
  [STRING_STARTS_WITH]: 'InputText',
  [STRING_ENDS_WITH]: 'InputText',
}

/** The controls of fields that can also stand in a rule. */
const usable = [
  'InputBoolean',
  'InputCurrency',
  'InputCustomSpecDropDown',
  'InputDate',
  'InputDateTime',
  'InputDropDown',
  'InputNumber',
  'InputState',
  'InputString',
  'InputText',
  'InputYear',
  'InputYearPlusOne',
]
const severalOf = ['InputDropDown', 'InputCustomSpecDropDown', 'InputText']

const takesNone: string[] = [RuleOperators.REQUIRED, RuleOperators.READ_ONLY]
export const takesOperand = (operator?: string) => Boolean(operator) && !takesNone.includes(operator ?? '')

/** How the value of a rule is entered. Undefined where the operator needs none, or where there is no control for it. */
export function ruleOperand(operator: string | undefined, fieldInput = 'InputText'): RuleOperand | undefined {
  if (!operator || !takesOperand(operator)) return undefined
  const own = fixed[operator]
  if (own) return { inputType: own }
  if (!usable.includes(fieldInput)) return undefined
  const isList = operator === RuleOperators.ALLOWED_VALUE || operator === RuleOperators.SUPPRESSED_VALUE
  return { inputType: fieldInput, ...(isList && severalOf.includes(fieldInput) && { multiple: true }) }
}

/** 0 and "no" are values. */
export const isOperandMissing = (value: DataValue) => value === null || value === undefined || value === ''
