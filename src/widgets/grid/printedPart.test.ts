/*
 * Checks which range of lines and which leading columns get printed, with a limit of three rows in
 * place of the usual one.
 */
import { expect, it } from 'vitest'
import { UNREAD } from './gridColumn'
import { printedColumns, printedLines } from './printedPart'

const read = { part: 'Brake' }

// In the third case the row in sight is 3: the unread rows at 1 and 4 enclose it, which gives [2,
// 4].
it.each([
  ['all rows', [read, read, read], 1, [0, 3]],
  ['those that have been read', [read, read, UNREAD, UNREAD], 0, [0, 2]],
  ['those around the one in sight', [read, UNREAD, read, read, UNREAD], 3, [2, 4]],
  ['not too many of them', [read, read, read, read, read], 1, [0, 3]],
  ['the one in sight among many', [read, read, read, read, read], 4, [4, 5]],
])('prints %s', (_, rows, inSight, range) => {
  const lines = rows.map((row) => ({ row }))
  expect(printedLines(lines, inSight, 3)).toEqual(range)
})

it('prints as many columns as fit, from the first on', () => {
  // Two columns leave 200 of 1800 pixels, too few for the third.
  const columns = [800, 800, 800, 100].map((width, index) => ({ field: `${index}`, title: '', width }))
  expect(printedColumns(columns)).toEqual(columns.slice(0, 2))
  expect(printedColumns(columns.slice(2))).toHaveLength(2)
})
