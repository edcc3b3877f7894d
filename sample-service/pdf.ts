/** In points, upright. */
const papers: Record<string, [width: number, height: number] | undefined> = {
  Letter: [612, 792],
  Legal: [612, 1008],
  Tabloid: [792, 1224],
  A3: [842, 1191],
  A4: [595, 842],
}

interface Paper {
  size?: string
  landscapeOrientation?: boolean
}

/** Half an inch. */
const margin = 36
const lineHeight = 12

/** Plain pages of text. Letters beyond Latin would need a font of their own. */
export const toPdf = (lines: string[], { size = 'Letter', landscapeOrientation }: Paper = {}) => {
  // A size that is not in the table falls back to Letter.
  const [short, long] = papers[size] ?? [612, 792]
  const [width, height] = landscapeOrientation ? [long, short] : [short, long]
  // Upright Letter gives (792 - 72) / 12 = 60 lines; on its side, (612 - 72) / 12 = 45.
  const perPage = Math.floor((height - 2 * margin) / lineHeight)
  // A Courier letter is 0.6 of the font size wide, so 4.8 points at size 8. Upright Letter has
  // room for 540 / 4.8, cut down to 112 letters; the rest of a longer line is lost.
  const perLine = Math.floor((width - 2 * margin) / 4.8)
  // Cutting comes before escaping, so that added backslashes do not count as width and no escape
  // is split. The closing ' operator moves down one line and then shows the text.
  const write = (line: string) =>
    `(${line
      .slice(0, perLine)
      .replace(/[^ -~\xa0-\xff]/g, '?')
      .replace(/[\\()]/g, '\\$&')}) '`
  // No lines at all still give one blank page.
  const pages = Array.from({ length: Math.ceil(lines.length / perPage) || 1 }, (_, page) =>
    lines.slice(page * perPage, (page + 1) * perPage).map(write),
  )

  // The catalog, the tree of pages and the font come first; then each page with its text.
  const first = 4
  // Each page takes two object numbers, itself and then its text: 4 and 5, then 6 and 7. The order
  // of the objects below must match.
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
  // The table at the end needs the byte at which each object starts. String length serves for that
  // because latin1 writes one byte per letter; the first object starts at 9, after the header.
  // Each entry must be exactly 20 bytes, hence the blank before the line break.
  const places = objects.map((object, index) => {
    const place = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  // The table is appended directly after these objects, so the present length is where it starts.
  const trailer = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`
  return new Uint8Array(
    Buffer.from(`${file}xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}${trailer}`, 'latin1'),
  )
}
