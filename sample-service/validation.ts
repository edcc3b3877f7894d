import { type Clock, isNothing, operators } from './conditions.ts'
import { type Field, type Kind, ownFields } from './definitions/kind.ts'
import { Refusal } from './http.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'
import {
  type FieldKey,
  hiddenMark,
  propertyOf,
  templateDefaults,
  templateOf,
  templateRules,
  textOf,
} from './templates.ts'

type Demand = (value: unknown, wanted: unknown, clock: Clock) => boolean

/** Lists are the same with the same members, in any order. */
const isSame: Demand = (value, wanted, clock) => {
  if (!Array.isArray(value) || !Array.isArray(wanted)) return operators.eq(value, wanted, clock)
  return value.length === wanted.length && value.every((one) => operators.in(one, wanted, clock))
}

/** What each rule operator demands of a value. */
const demands: Record<string, Demand> = {
  Equals: isSame,
  NotEquals: (value, wanted, clock) => !isSame(value, wanted, clock),
  AllowedValue: (value, wanted, clock) => [value].flat().every((one) => operators.in(one, wanted, clock)),
  SuppressedValue: (value, wanted, clock) => ![value].flat().some((one) => operators.in(one, wanted, clock)),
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

/** What a field must be like: by its definition, and by the template of its record. */
export interface Demands extends Pick<Field, 'title' | 'to'> {
  isHidden: boolean
  required: boolean
  readonly: boolean
  /** Operators by name, each with its value. */
  rules: [name: string, wanted: unknown][]
}

const readOperand = (text: unknown): unknown => {
  try {
    return JSON.parse(String(text))
  } catch {
    return text
  }
}

/** Adds what the template demands. */
export const withTemplate = (records: Records, templateId: unknown, key: FieldKey, own: Demands): Demands => {
  const rules = templateRules(records, templateId, key).flatMap((rule): Demands['rules'] => {
    const operator = records.find('RuleOperator', rule.ruleOperatorId)
    const name = String(operator?.name)
    // A rule that nobody has finished demands nothing.
    const isFinished = operator && (['Required', 'ReadOnly'].includes(name) || !isNothing(rule.ruleValue))
    return rule.enabled && isFinished ? [[name, readOperand(rule.ruleValue)]] : []
  })
  const demands = (name: string) => rules.some(([rule]) => rule === name)
  return {
    ...own,
    isHidden: Boolean(hiddenMark(records, templateId, key)),
    required: own.required || demands('Required'),
    readonly: own.readonly || demands('ReadOnly'),
    rules: [...own.rules, ...rules],
  }
}

const definedDemands = ({ title, to, required = false, readonly = false, rules = {} }: Field): Demands => {
  return { title, to, isHidden: false, required, readonly, rules: Object.entries(rules) }
}

/** What the fields of this record must be like, by their names. */
export const demandsOf = (records: Records, kind: Kind, row: Row) => {
  const template = templateOf(records, kind, row)
  return new Map(
    ownFields(kind).map(([name, field]) => {
      const own = definedDemands(field)
      const fieldId = propertyOf(records, kind, name)?.entityPropertyId
      if (!template || !fieldId) return [name, own]
      return [name, withTemplate(records, template.templateId, { isCustomField: false, fieldId }, own)]
    }),
  )
}

/** What there was of a field before, and what its template lays down for it. */
interface Before {
  stored: unknown
  laidDown?: unknown
}

/** Forms may fill in the default of a locked field that an older record has no value of. */
const isKept = (value: unknown, { stored, laidDown }: Before) => {
  const allowed = isNothing(stored) ? [null, laidDown] : [stored]
  return allowed.some((one) => textOf(one ?? null) === textOf(value ?? null))
}

export const complaint = (
  { title, to, isHidden, required, readonly, rules }: Demands,
  value: unknown,
  before: Before,
  clock: Clock,
) => {
  if (readonly && !isKept(value, before)) return `${title} can not be changed.`
  const isEmpty =
    isNothing(value) || value === '' || (Array.isArray(value) && !value.length) || (to !== undefined && value === 0)
  if (isEmpty) {
    const isMissing = required || (value === '' && rules.some(([name]) => name === 'Required'))
    // Nobody could fill in what doesn't show.
    return isMissing && !isHidden ? `${title} is required.` : undefined
  }
  const isBroken = rules.some(([name, wanted]) => demands[name]?.(value, wanted, clock) === false)
  return isBroken ? `${title} is not valid.` : undefined
}

/** Refuses a record with a message for each field that is wrong. */
export const validate = (records: Records, kind: Kind, row: Row, old: Row, clock: Clock) => {
  const defaults = templateDefaults(records, kind, row)
  const complaints = [...demandsOf(records, kind, row)].flatMap(([name, demanded]) => {
    const text = complaint(demanded, row[name], { stored: old[name], laidDown: defaults[name] }, clock)
    return text ? [[name, [text]]] : []
  })
  if (complaints.length) throw new Refusal(400, Object.fromEntries(complaints))
}
