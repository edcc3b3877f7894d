/*
 * Mounts the chart with a few points and reads the words and figures that it renders as HTML: the
 * linked entries of a pie, and the table of a line chart. Navigation is replaced by a spy, so a
 * click can be checked by its arguments.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { navigate } from '../../core/navigation'
import type { ChartPoint } from './chartPoint'
import ChartView from './ChartView.vue'

const open = (point: ChartPoint) => ({ card: 'costs-list', parameters: { figure: point.category } })

it('keeps two slices of one name apart, each with its figure and its records', async () => {
  vi.spyOn(navigate, 'to').mockResolvedValue()
  const points = [
    { category: 'Repair', value: 1200 },
    { category: 'Repair', value: 0.5 },
  ]
  const chart = mount(ChartView<ChartPoint>, { props: { title: 'Costs', type: 'pie', points, target: open } })
  const entries = chart.findAll('li a')
  // The leading number is the entry's place, counted from 1, which tells two slices of one name
  // apart.
  expect(entries.map((entry) => entry.text())).toEqual(['1Repair1,200.00', '2Repair0.50'])
  await entries[1].trigger('click')
  expect(navigate.to).toHaveBeenCalledWith('costs-list', { figure: 'Repair' })
})

it('shows each figure at its own label, and gaps where there is none', () => {
  const points = [
    { series: '2025', category: 'Jan', value: 1 },
    { series: '2025', category: 'Mar', value: 3 },
    { series: '2026', category: 'Jan', value: 10 },
  ]
  // Feb is in no point, so it gets its row only from this list. Each series is looked up by label,
  // so 3 stays at Mar and does not move up to Feb.
  const categories = ['Jan', 'Feb', 'Mar']
  const chart = mount(ChartView<ChartPoint>, { props: { title: 'Costs', type: 'line', points, categories } })
  const rows = chart.findAll('tbody tr').map((row) => row.findAll('th, td').map((cell) => cell.text()))
  expect(rows).toEqual([
    ['Jan', '1', '10'],
    ['Feb', '–', '–'],
    ['Mar', '3', '–'],
  ])
})

it('says of which year a single line is', () => {
  // With a single series and no categories, the labels come straight from the points.
  const points = [{ series: '2026', category: 'Jan', value: 1 }]
  const chart = mount(ChartView<ChartPoint>, { props: { title: 'Costs', type: 'line', points } })
  expect(chart.get('thead').text()).toBe('2026')
})
