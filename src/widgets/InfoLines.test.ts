/*
 * Checks that InfoLines drops a line with neither name nor value, while a 0 counts as a value and
 * a lone name keeps its colon.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import InfoLines from './InfoLines.vue'

it('shows a 0, a name without a value, and no empty line', () => {
  const lines = [{ name: 'Open Tasks', value: 0 }, { value: null }, { value: '12 Main Street' }, { name: 'Notes' }]
  const shown = mount(InfoLines, { props: { lines } })
  expect(shown.findAll('.line-item').map((line) => line.text())).toEqual(['Open Tasks: 0', '12 Main Street', 'Notes:'])
})
