import { fieldPath } from '../../core/api/queryBuilder'
import { currency, date, dateTime, valueText } from '../../core/formats'
import type { Schema } from '../../core/schema'
import type { DataRecord, DataValue, Entity } from '../../core/types'
import { exact, rowValue } from '../../core/values'
import type { MobileListDefinition, RowField, RowLine } from '../../core/views'
import { displayPaths } from './displayPaths'

/** The lines of each row. Without a layout of its own a row shows what names the record. */
export function rowLines(mobile: MobileListDefinition | undefined, schema: Schema, entity: Entity | null): RowLine[] {
  if (mobile?.list) return mobile.list.rows.map((line) => ({ ...line, fields: withWholeNames(line.fields) }))
  const names = displayPaths(entity)
  const columns = Object.keys(schema.properties).filter((name) => schema.properties[name].listVisible)
  const shown = names.length ? names : columns.slice(0, 3)
  return withWholeNames(shown.map((property) => ({ property }))).map((field, index) => ({
    fields: [{ ...field, class: index ? '' : 'title' }],
  }))
}

/** The first and the last name of a person are one value: else they would stand in two columns. */
function withWholeNames(fields: RowField[]): RowField[] {
  const areOne = (first?: RowField, last?: RowField) =>
    first?.property?.endsWith('.firstName') && last?.property === first.property.replace(/firstName$/, 'lastName')
  return fields
    .map((field, index) =>
      areOne(field, fields[index + 1]) ? { ...field, lastName: fields[index + 1].property } : field,
    )
    .filter((_, index) => !areOne(fields[index - 1], fields[index]))
}

const propertyAt = (path: string, schema: Schema) => schema.properties[fieldPath(path, schema)]

/** Whether its values are compared digit by digit. */
export const isFigure = ({ property }: RowField, schema: Schema) =>
  propertyAt(property ?? '', schema)?.type === 'number'

const isMarkedAsMoney = ({ class: names }: RowField) => names?.split(' ').includes('currency')

const valueOf = (row: DataRecord, { property = '', lastName }: RowField): DataValue =>
  lastName
    ? [property, lastName]
        .map((name) => rowValue(row, name) ?? '')
        .join(' ')
        .trim()
    : rowValue(row, property)

/** What a row shows for a field, in the format of its schema. */
export function fieldText(row: DataRecord, field: RowField, schema: Schema): DataValue {
  if (!field.property) return undefined
  const value = valueOf(row, field)
  const { type, format = '' } = propertyAt(field.property, schema) ?? {}
  if (type === 'date' && format === 'd') return date(value)
  if (type === 'date' && format === 'g') return dateTime(value)
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  if (format?.startsWith('p') && typeof value === 'number') return `${exact(value * 100)} %`
  const isMoney = format?.startsWith('c') || isMarkedAsMoney(field)
  return isMoney && typeof value === 'number' ? currency(value) : value
}

/** What joins two names, as in "Lindqvist, Theo". In columns nothing stands between them. */
export const isJoint = ({ property, text }: RowField) => !property && /^\s*[^\w\s]\s*$/.test(text ?? '')

/** What a row calls a value, as "Due:". Other fixed texts go with the value. */
export const valueName = ({ property, text }: RowField) =>
  property && text?.trimEnd().endsWith(':') ? text.trim() : undefined
const fixedText = (field: RowField) => (valueName(field) ? undefined : field.text)

/** All that a row shows for a field beside its name: its value, and the fixed text that goes with it. */
export const listText = (row: DataRecord, field: RowField, schema: Schema) =>
  [fieldText(row, field, schema), fixedText(field)].filter((part) => part !== null && part !== undefined).join(' ')

/** What a list of related records shows for a field: the fixed text first, and values as tables write them. */
export function relatedText(row: DataRecord, field: RowField, schema: Schema) {
  const property = propertyAt(field.property ?? '', schema)
  const value = valueOf(row, field)
  const isMoney = isMarkedAsMoney(field) && !property?.format?.startsWith('c') && typeof value === 'number'
  const text = isMoney ? currency(value) : valueText(value, property)
  return [fixedText(field), text].filter((part) => part !== null && part !== undefined).join(' ')
}

/** The fields of all lines side by side: what heads each, and how many letters wide it is. */
export function rowColumns(lines: RowLine[], schema: Schema, rows: DataRecord[], textOf: typeof listText) {
  return lines
    .flatMap(({ fields }) => fields.filter((field) => !isJoint(field)))
    .map((field) => {
      const name = valueName(field)?.slice(0, -1)
      // Another text stands in each row and needs no heading.
      const title = name ?? ((!field.text && propertyAt(field.property ?? '', schema)?.title) || '')
      const lengths = rows.map((row) => String(textOf(row, field, schema) ?? '').length)
      return { field, title, width: Math.min(40, Math.max(title.length, ...lengths) + 2) }
    })
}

/** In letters, between two columns. */
const GAP = 4

/**
 * What else the rows have to show, while there is `room` for so many letters. Where a record stands comes first: a colour
 * alone says nothing to many. The first that doesn't fit ends them, so that more room never takes one away.
 */
export function furtherFields(lines: RowLine[], schema: Schema, rows: DataRecord[], room: number): RowField[] {
  const widthOf = (fields: RowField[]) =>
    rowColumns([{ fields }], schema, rows, listText).reduce((sum, { width }) => sum + width + GAP, 0)
  const fields = lines.flatMap((line) => line.fields)
  const shown = new Set(
    fields.flatMap(({ property, lastName }) => [property, lastName]).map((path) => fieldPath(path, schema)),
  )
  const isDisposition = (name: string) => name.endsWith('disposition.dispositionName')
  /** Whether the field says only what others show, as the description of a request that is its complaint. */
  const repeatsShown = (field: RowField) =>
    propertyAt(field.property ?? '', schema)?.type === 'string' &&
    rows.every((row) => !valueOf(row, field) || fields.some((other) => valueOf(row, other) === valueOf(row, field)))

  const further = Object.keys(schema.properties)
    .filter((name) => schema.properties[name].listVisible && !shown.has(name))
    // The disposition says more.
    .filter((name) => !name.includes('disposition.status'))
    .filter((name) => rows.some((row) => rowValue(row, name)))
    .toSorted((one, other) => Number(isDisposition(other)) - Number(isDisposition(one)))
    .map((property) => ({ property }))
  const fresh = withWholeNames(further).filter((field) => !repeatsShown(field))
  let left = room - widthOf(fields)
  for (const [place, field] of fresh.entries()) {
    left -= widthOf([field])
    if (left < 0) return fresh.slice(0, place)
  }
  return fresh
}

const dispositionColors: Record<string, string> = {
  'Awaiting Approval': 'state-orange',
  'Out of Service': 'state-yellow',
  Requested: 'state-yellow',
  Blocked: 'state-red',
  Inactive: 'state-black',
  'Not Approved': 'state-black',
  'Not Necessary': 'state-black',
  'Not Needed': 'state-black',
  'Not Submitted': 'state-black',
}

const getDispositionColor = (name: string) => dispositionColors[name] ?? 'state-green'

function dispositionOf(row: DataRecord, { entityPrefix }: Schema): string | undefined {
  const prefix = entityPrefix ? `${entityPrefix}.` : ''
  return rowValue(row, `${prefix}disposition.dispositionName`)
}

/** The disposition, where the fields of a row don't name it: a colour alone says nothing to many. */
export function unnamedDisposition(row: DataRecord, lines: RowLine[], schema: Schema) {
  const name = dispositionOf(row, schema)
  const isNamed = lines.some(({ fields }) =>
    fields.some(({ property }) => property && rowValue(row, property) === name),
  )
  return isNamed ? undefined : name
}

/** The style class of the strip beside a row; none where the list has no strips, or the row no disposition. */
export function stripColor(row: DataRecord, schema: Schema, mobile?: MobileListDefinition) {
  const name = dispositionOf(row, schema)
  return mobile?.showColoredDisposition && name ? getDispositionColor(name) : undefined
}
