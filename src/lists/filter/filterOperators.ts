import type { SchemaProperty } from '../../core/schema'

/** Which fields an operator serves. Any field can be compared as a whole ("variant"). */
type OperatorType = 'string' | 'variant' | 'novalue' | 'numberordate' | 'date' | 'currentvalue'

/** What a value is entered with: a text, or the field's own control. */
type ValueEntry = 'text' | 'field' | 'month' | 'year'

export interface FilterOperator {
  value: string
  /** In lists of conditions. */
  title: string
  /** Where the operator is chosen. */
  choice: string
  type: OperatorType
  /** Left out where the operator takes no value. */
  entry?: ValueEntry
}

type Row = [value: string, type: OperatorType, entry: ValueEntry | undefined, title: string, choice?: string]

const rows: Row[] = [
  ['contains', 'string', 'text', 'Contains'],
  ['doesnotcontain', 'string', 'text', 'Does Not Contain'],
  ['startswith', 'string', 'text', 'Starts With'],
  ['endswith', 'string', 'text', 'Ends With'],
  ['eq', 'variant', 'field', 'Equals'],
  ['neq', 'variant', 'field', 'Not Equals', 'Does Not Equal'],
  ['isempty', 'novalue', undefined, 'Is Empty'],
  ['isnotempty', 'novalue', undefined, 'Is Not Empty'],
  ['isnull', 'variant', undefined, 'Is Null'],
  ['isnotnull', 'variant', undefined, 'Is Not Null'],
  ['gt', 'numberordate', 'field', 'Is Greater Than'],
  ['lt', 'numberordate', 'field', 'Is Less Than'],
  ['gte', 'numberordate', 'field', 'Is Greater Than or Equal To'],
  ['lte', 'numberordate', 'field', 'Is Less Than or Equal To'],
  ['asoftoday', 'date', undefined, 'As of Today'],
  ['asoflastmonth', 'date', undefined, 'As of Last Month'],
  ['asoflastyear', 'date', undefined, 'As of Last Year'],
  ['asofdate', 'date', 'field', 'As of Date'],
  ['asofmonth', 'date', 'month', 'As of Month'],
  ['asofyear', 'date', 'year', 'As of Year'],
  ['ytd', 'date', undefined, 'Year to Date'],
  ['mtd', 'date', undefined, 'Month to Date'],
  ['currentyear', 'date', undefined, 'Current Year', 'Is in Current Year'],
  ['currentmonth', 'date', undefined, 'Current Month', 'Is in Current Month'],
  ['currentyearnumber', 'currentvalue', undefined, 'Current Year', 'Is in Current Year'],
  ['currentmonthnumber', 'currentvalue', undefined, 'Current Month', 'Is in Current Month'],
  ['lastyear', 'date', undefined, 'Last Year', 'Is Last Year'],
  ['lastmonth', 'date', undefined, 'Last Month', 'Is Last Month'],
  ['lastweek', 'date', undefined, 'Last Week', 'Is Last Week'],
  ['year', 'date', 'year', 'Year', 'Is in Year'],
  ['month', 'date', 'month', 'Month In Current Year', 'Is Month In Current Year'],
]

const operators = rows.map(([value, type, entry, title, choice = title]): FilterOperator => ({
  value,
  title,
  choice,
  type,
  entry,
}))

export const filterOperator = (value?: string | null) => operators.find((operator) => operator.value === value)

/** What people call the operator; one that is newer than this client goes by its own name. */
export const operatorTitle = (value: string) => filterOperator(value)?.title ?? value

const severalValues = ['eq', 'neq', 'contains', 'doesnotcontain', 'startswith', 'endswith']
export const takesSeveralValues = (value?: string | null) => severalValues.includes(value ?? '')

const ofChoice: OperatorType[] = ['variant', 'novalue']
const ofPeriod: OperatorType[] = ['variant', 'novalue', 'currentvalue']
const ofDate: OperatorType[] = ['numberordate', 'date', 'novalue', 'variant']
const ofNumber: OperatorType[] = ['numberordate', 'novalue', 'variant']
const ofText: OperatorType[] = ['string', 'novalue', 'variant']

const typesByInput: Record<string, OperatorType[]> = {
  InputComplaints: ofChoice,
  InputAssetPart: ofChoice,
  InputLocation: ofChoice,
  InputPersonnel: ofChoice,
  InputPriority: ofChoice,
  InputState: ofChoice,
  InputDropDown: ofChoice,
  InputBoolean: ofChoice,
  InputCustomSpecDropDown: ofChoice,
  InputMultiSelect: ofChoice,
  InputNineDigit: ofChoice,
  InputNineDigitOptional: ofChoice,
  InputMonth: ofPeriod,
  InputYear: ofPeriod,
  InputYearPlusOne: ofPeriod,
  InputDateTime: ofDate,
  InputDate: ofDate,
  InputTime: ofDate,
  InputNumber: ofNumber,
  InputCurrency: ofNumber,
}

const dateChoices: Record<string, string> = {
  gte: 'Is On or After',
  gt: 'Is After',
  lte: 'Is On or Before',
  lt: 'Is Before',
}

const choiceTitle = ({ value, choice }: FilterOperator, type?: string) =>
  (type === 'date' && dateChoices[value]) || choice

/** What a sentence calls the operator: the words by which people choose it for such a field. */
export function operatorWords(value: string, { type }: SchemaProperty = {}) {
  const operator = filterOperator(value)
  return operator ? choiceTitle(operator, type) : value
}

const inputByType: Record<string, string> = { boolean: 'InputBoolean', date: 'InputDate', number: 'InputNumber' }
/** Controls that take no entry: they only show something, or nothing at all. */
const withoutEntry = ['InputLabel', 'InputDuration']

/** The control of a field, or where no form has one to enter a value with, that of its type. */
export const inputTypeOf = ({ inputType, type = '' }: SchemaProperty) =>
  inputType && !withoutEntry.includes(inputType) ? inputType : inputByType[type]

/**
 * The operators to choose from for a field. Fields that show part of another record are chosen through its id, whose
 * property decides then.
 */
export function offeredOperators(property: SchemaProperty, idProperty?: SchemaProperty) {
  const types = typesByInput[inputTypeOf(idProperty ?? property) ?? ''] ?? ofText
  return operators
    .filter(({ type }) => types.includes(type))
    .map((operator) => ({ value: operator.value, title: choiceTitle(operator, property.type) }))
}
