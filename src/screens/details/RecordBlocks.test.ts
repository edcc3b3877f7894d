/*
 * Mounts RecordBlocks with three blocks, two of which spell one registered name differently, and
 * checks which of them get a heading.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { registerComponents } from '../../core/registry'
import RecordBlocks from './RecordBlocks.vue'

it('leaves the heading of related records to their list, however the definition spells its name', () => {
  // Renders nothing, so an h1 that the test finds can't come from a block's own component.
  const load = async () => ({ default: { render: () => null } })
  registerComponents({ Relationship: load, WorkOrderSummary: load })
  const names = ['relationship', 'Relationship', 'WorkOrderSummary']
  const blocks = names.map((name, key) => ({ key, title: name, block: { name } }))
  const screen = mount(RecordBlocks, { props: { blocks, item: {}, entityId: 4 } })
  expect(screen.findAll('h1').map((heading) => heading.text())).toEqual(['WorkOrderSummary'])
})
