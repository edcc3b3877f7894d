/**
 * The rows of a delimited text, each as a list of its cells. A qualified cell may hold delimiters and ends of lines, and
 * the qualifier itself when it is doubled. Blank lines are no rows.
 */
export const readCsv = (text: string, delimiter: string, qualifier: string) => {
  const rows: string[][] = []
  let row: string[] = []
  let cell = ''
  let isQualified = false
  const endCell = () => {
    row.push(cell.trim())
    cell = ''
  }
  const endRow = () => {
    endCell()
    if (row.some(Boolean)) rows.push(row)
    row = []
  }

  for (let place = 0; place < text.length; place++) {
    const sign = text[place]
    const isDoubled = isQualified && sign === qualifier && text[place + 1] === qualifier
    if (isDoubled) cell += text[++place]
    else if (sign === qualifier) isQualified = !isQualified
    else if (isQualified) cell += sign
    else if (sign === delimiter) endCell()
    else if (sign === '\n') endRow()
    else cell += sign
  }
  endRow()
  return rows
}
