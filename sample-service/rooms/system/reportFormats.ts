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

/** In points, upright. */
const papers: Record<string, [width: number, height: number] | undefined> = {
  Letter: [612, 792],
  Legal: [612, 1008],
  Tabloid: [792, 1224],
  A3: [842, 1191],
  A4: [595, 842],
}

export interface Paper {
  size?: string
  landscapeOrientation?: boolean
}

/** Half an inch. */
const margin = 36
const lineHeight = 12

/** Plain pages of text. Letters beyond Latin would need a font of their own. */
export const toPdf = (lines: string[], { size = 'Letter', landscapeOrientation }: Paper) => {
  const [short, long] = papers[size] ?? [612, 792]
  const [width, height] = landscapeOrientation ? [long, short] : [short, long]
  const perPage = Math.floor((height - 2 * margin) / lineHeight)
  const perLine = Math.floor((width - 2 * margin) / 4.8)
  const write = (line: string) =>
    `(${line
      .slice(0, perLine)
      .replace(/[^ -~\xa0-\xff]/g, '?')
      .replace(/[\\()]/g, '\\$&')}) '`
  const pages = Array.from({ length: Math.ceil(lines.length / perPage) || 1 }, (_, page) =>
    lines.slice(page * perPage, (page + 1) * perPage).map(write),
  )

  // The catalog, the tree of pages and the font come first; then each page with its text.
  const first = 4
  const kids = pages.map((_, page) => `${first + page * 2} 0 R`).join(' ')
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${kids}] /Count ${pages.length} /MediaBox [0 0 ${width} ${height}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Courier /Encoding /WinAnsiEncoding >>',
    ...pages.flatMap((written, page) => {
      const text = `BT /F1 8 Tf ${lineHeight} TL ${margin} ${height - margin} Td\n${written.join('\n')}\nET`
      const resources = '/Resources << /Font << /F1 3 0 R >> >>'
      return [
        `<< /Type /Page /Parent 2 0 R ${resources} /Contents ${first + page * 2 + 1} 0 R >>`,
        `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
      ]
    }),
  ]
  let file = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    const place = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const trailer = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`
  return new Uint8Array(
    Buffer.from(`${file}xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}${trailer}`, 'latin1'),
  )
}
