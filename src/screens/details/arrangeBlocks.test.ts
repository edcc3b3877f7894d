/*
 * Runs arrangeBlocks on small view definitions and compares the titles that come out at the top,
 * below and among the related lists. The cases share one open record and one permission, so the
 * outcome depends on the view's rules and on whether the record is new. One component has to be
 * registered first, because a block whose name leads to none is dropped.
 */
import { beforeAll, expect, it } from 'vitest'
import { registerComponents } from '../../core/registry'
import type { ViewBlock, ViewDefinition } from '../../core/views'
import { arrangeBlocks } from './arrangeBlocks'

beforeAll(() => registerComponents({ DocumentList: async () => ({ default: {} }) }))

const isOpen = { operation: { filter: { filters: [{ field: 'status.name', operator: 'eq', value: 'Open' }] } } }
const isClosed = { operation: { filter: { filters: [{ field: 'status.name', operator: 'eq', value: 'Closed' }] } } }
const item = { status: { name: 'Open' }, savedFilter: { filters: [] } }

const arrange = (view: Partial<ViewDefinition>, isNew = false) => {
  const { top, lower, relationships } = arrangeBlocks(view, { item, isNew }, ['See costs'])
  const titles = (blocks: typeof top) => blocks.map(({ block }) => block.title)
  return { top: titles(top), lower: titles(lower), related: relationships.map(({ title }) => title), blocks: lower }
}

// For hidden, one true condition in one rule is enough: a closed status with the permission gives
// false and true, which hides the block. For visible, at least one rule must have all its
// conditions true: a closed status on mobile gives true and false, so the block stays away.
it.each<[boolean, Partial<ViewBlock>]>([
  [true, {}],
  [false, { hidden: 'mobile' }],
  [true, { hidden: 'desktop' }],
  [false, { visible: 'desktop' }],
  [false, { hidden: ['desktop', isOpen] }],
  [false, { hidden: { ...isClosed, permissions: ['See costs'] } }],
  [true, { visible: [isClosed, { permissions: ['Other', 'See costs'] }] }],
  [false, { visible: { ...isClosed, platforms: 'mobile' } }],
  [true, { visible: { ...isOpen, platforms: ['desktop', 'mobile'] } }],
])('shows it: %s, when a block says %j', (isShown, rules) => {
  expect(arrange({ views: [{ name: 'DocumentList', title: 'Files', ...rules }] }).lower).toEqual(
    isShown ? ['Files'] : [],
  )
})

it('puts blocks around the record; a new one has only those that always show', () => {
  const view: Partial<ViewDefinition> = {
    views: [
      { name: 'document-list', title: 'Files' },
      { name: 'DocumentList', title: 'Steps', position: 'Top' },
      { name: 'DocumentList', title: 'Hints', showAlways: true },
      { name: 'NobodyKnowsIt', title: 'Unknown' },
      { name: 'DocumentList', title: 'Costs', hidden: 'mobile' },
      { name: 'DocumentList', hidden: 'mobile' },
      { name: 'DocumentList' },
    ],
    relationships: {
      costs: { title: 'Costs', defaults: { operation: {} } },
      parts: { title: 'Parts', defaults: { operation: {} } },
    },
  }
  // The hidden block named Costs takes the related list of that title with it. The two blocks
  // without a title don't affect each other, as each is looked up by its own object: one is
  // hidden, the other appears as undefined.
  expect(arrange(view)).toMatchObject({ top: ['Steps'], lower: ['Files', 'Hints', undefined], related: ['Parts'] })
  expect(arrange(view, true)).toMatchObject({ top: [], lower: ['Hints'], related: [] })
})

it('takes a filter from the record, for each record anew', () => {
  const relationship = { defaults: { operation: { filter: '{item.savedFilter}' } } }
  // A copy, so that the last expectation compares the definition with an untouched original. Had
  // the path been replaced in place, the next record would get this one's filter.
  const views = JSON.parse(JSON.stringify([{ name: 'DocumentList', relationship }]))
  expect(arrange({ views }).blocks[0].block.relationship?.defaults.operation.filter).toEqual({ filters: [] })
  expect(views[0].relationship).toEqual(relationship)
})
