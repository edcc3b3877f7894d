import type { Row } from '../../query.ts'

/** A column of a file, by the name that the client has for it, and what stands above it. */
export interface Column {
  name: string
  title: string
}

const isRecord = (value: unknown): value is Row => typeof value === 'object' && value !== null && !Array.isArray(value)

/** The names of custom fields and meters come with blanks and points, where records have "_". */
export const valueAt = (row: Row, name: string): unknown => {
  const flat = name.replace(/[ .]/g, '_')
  const found = name.split('.').reduce<unknown>((value, step) => (isRecord(value) ? value[step] : undefined), row)
  // Figures have those of the asset that they are about.
  return found ?? row[flat] ?? (isRecord(row.asset) ? row.asset[flat] : undefined)
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : value == null ? '' : JSON.stringify(value))

const csvCell = (value: unknown) => {
  const text = textOf(value)
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}

export const toCsv = (rows: Row[], columns: Column[], hasHeader: boolean) => {
  const lines = rows.map((row) => columns.map(({ name }) => csvCell(valueAt(row, name))))
  const header = hasHeader ? [columns.map(({ title }) => csvCell(title))] : []
  return [...header, ...lines].map((cells) => `${cells.join(',')}\r\n`).join('')
}

const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

const xmlElement = (name: string, value: unknown): string => {
  if (Array.isArray(value)) return value.map((one) => xmlElement(name, one)).join('')
  const inside = isRecord(value) ? xmlMembers(value) : escaped(textOf(value))
  const element = name.replace(/[^\w.-]/g, '_').replace(/^(?=[^a-z_])/i, '_')
  return `<${element}>${inside}</${element}>`
}
const xmlMembers = (row: Row) =>
  Object.entries(row)
    .map(([name, value]) => xmlElement(name, value))
    .join('')

export const toXml = (rows: Row[]) =>
  `<?xml version="1.0" encoding="utf-8"?>\n<report>\n${rows.map((row) => `${xmlElement('record', row)}\n`).join('')}</report>\n`
