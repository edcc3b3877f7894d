/*
 * Mounts the panel with three entries and checks that `visible: false` hides a button while a
 * missing `visible` does not, and that a press emits the entry's action.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import ButtonPanel from './ButtonPanel.vue'

it('shows the buttons that are visible, and says which was pressed', async () => {
  const entry = (tooltipText: string, visible?: boolean) => ({ tooltipText, button: {}, action: tooltipText, visible })
  const panel = mount(ButtonPanel, {
    props: { buttons: [entry('Print'), entry('Edit', false), entry('Export', true)] },
  })
  expect(panel.findAll('button').map((button) => button.text())).toEqual(['Print', 'Export'])

  // The second button drawn is the third entry, so a position counted over the hidden one would
  // give 'Edit'.
  await panel.findAll('button')[1].trigger('click')
  expect(panel.emitted('click')).toEqual([['Export']])
})
