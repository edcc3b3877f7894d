/*
 * Tests the functions that arrange the menu, on plain trees without any component. Trees are
 * written as short strings, so that a whole arrangement can be compared at a glance after each
 * move. The functions that move an entry change the tree in place, which is why each case builds
 * its own.
 */
import { expect, it } from 'vitest'
import type { NavigationItem } from '../../core/types'
import { type Entry, moveEntry, sortItemsArray, stepEntry, toEntries } from './arrangement'

const entry = (id: string): Entry => ({ id, name: id, title: id })
const folder = (id: string, ...items: Entry[]): Entry => ({ ...entry(id), folder: true, expanded: true, items })
/** "a f(b)": an entry, then a folder with one in it. */
const written = (tree: Entry[]): string =>
  tree.map(({ id, items }) => (items ? `${id}(${written(items)})` : id)).join(' ')

it('gives every entry an id of its own, at every depth, and leaves what is stored alone', () => {
  const twin: NavigationItem = { name: 'users', title: 'Users' }
  const stored = [
    { ...twin, id: 'kept' },
    { ...twin, folder: true, items: [twin, { ...twin, id: 'kept' }, { ...twin, folder: true }] },
  ]
  const before = structuredClone(stored)
  const [first, outer] = toEntries(stored)
  const [one, repeated, inner] = outer.items ?? []

  expect(first.id).toBe('kept')
  // Missing ids would all become "none" and make the set smaller than five.
  expect(new Set([first, outer, one, repeated, inner].map(({ id }) => id || 'none')).size).toBe(5)
  expect(inner.items).toEqual([])
  expect(stored).toEqual(before)
})

it('begins with the entries that have a number, then goes by title', () => {
  const item = (title: string, ordinal?: number) => ({ name: title, title, ordinal })
  const items = [item('b'), item('d', 2), item('a', 0), item('e', 1), item('c', 2)]
  // Numbers come first: e has 1, then c and d share 2 and go by title. A number of 0 counts as
  // none, so a stands with b at the end.
  expect(sortItemsArray(items).map(({ title }) => title)).toEqual(['e', 'c', 'd', 'a', 'b'])
})

// The index counts without the moved entry: a to 2 at the top means after b and f. The last three
// leave the tree alone: a folder can't go into itself or into one inside it, nor anything into an
// unknown folder.
it.each([
  ['a', undefined, 2, 'b f(c g(d)) a'],
  ['a', 'g', 1, 'b f(c g(d a))'],
  ['d', undefined, 0, 'd a b f(c g())'],
  ['g', undefined, 3, 'a b f(c) g(d)'],
  ['f', 'f', 0, 'a b f(c g(d))'],
  ['f', 'g', 0, 'a b f(c g(d))'],
  ['a', 'gone', 0, 'a b f(c g(d))'],
])('drops %s into %s at %i', (id, into, index, after) => {
  const tree = [entry('a'), entry('b'), folder('f', entry('c'), folder('g', entry('d')))]
  moveEntry(tree, id, into, index)
  expect(written(tree)).toBe(after)
})

it('leads an entry through every open folder, line by line, and back', () => {
  // The closed folder is stepped over, while the open ones are entered even when empty.
  const tree = [entry('a'), folder('f', folder('g'), entry('b')), { ...folder('shut'), expanded: false }]
  const way = [
    'a f(g() b) shut()',
    'f(a g() b) shut()',
    'f(g(a) b) shut()',
    'f(g() a b) shut()',
    'f(g() b a) shut()',
    'f(g() b) a shut()',
    'f(g() b) shut() a',
  ]
  const walk = (by: 1 | -1) =>
    way.map(() => {
      // Noted before the step, so the last step of each walk goes beyond the end and must change
      // nothing. The walk back therefore starts where the first one stopped.
      const now = written(tree)
      stepEntry(tree, 'a', by)
      return now
    })
  expect(walk(1)).toEqual(way)
  expect(walk(-1)).toEqual(way.toReversed())
})
