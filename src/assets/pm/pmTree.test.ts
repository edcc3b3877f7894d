/*
 * Compares trees written as text, where `3(2(1))` means that 1 stands below 2 and 2 below 3.
 */
import { expect, it } from 'vitest'
import { pmTree, type PmNode } from './pmTree'

const pm = (pmId: number, parentPMId: number | null = null) => ({ pmId, name: `${pmId}`, parentPMId })
const shown = (nodes: PmNode[]): string =>
  nodes.map(({ id, children }) => (children.length ? `${id}(${shown(children)})` : `${id}`)).join(' ')

// In the circle, 3 also names 2, but 1 comes first and gets it.
it.each([
  ['a chain, with the one that names the others at the top', [pm(1), pm(2, 1), pm(3, 2)], '3(2(1))'],
  ['one that two others name', [pm(1), pm(2, 1), pm(3, 1)], '2(1) 3'],
  ['one that names a PM which is not active', [pm(2, 1), pm(3)], '2 3'],
  ['a circle, and one that leads there', [pm(1, 2), pm(2, 1), pm(3, 2), pm(4, 4)], '3 1(2) 4'],
])('shows %s', (_, pms, tree) => expect(shown(pmTree(pms))).toBe(tree))
