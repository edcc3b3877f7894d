/*
 * Places labels on a sheet and compares the places that are taken, counted from 0 row by row, with
 * the names expected there.
 */
import { expect, it } from 'vitest'
import { placeOnSheet } from './labelSheets'

const label = (name: string, row: number, col: number, qty = 1) => ({ name, row, col, qty })

// Row 10, column 2 is place (10 - 1) * 2 + 2 - 1 = 19. A fills 1 to 3 from row 1, then B, which
// begins further down, takes 2.
it.each([
  ['the first place', [label('A', 1, 1)], { 0: 'A' }],
  ['the last place', [label('A', 10, 2)], { 19: 'A' }],
  [
    'several places, of which later labels take some',
    [label('B', 2, 1), label('A', 1, 2, 3)],
    { 1: 'A', 2: 'B', 3: 'A' },
  ],
  ['no more than there is', [label('A', 10, 1, 5)], { 18: 'A', 19: 'A' }],
])('fills %s', (_, items, expected) => {
  const places = placeOnSheet(items)
  expect(places).toHaveLength(20)
  expect(Object.fromEntries(places.flatMap((item, place) => (item ? [[place, item.name]] : [])))).toEqual(expected)
})
