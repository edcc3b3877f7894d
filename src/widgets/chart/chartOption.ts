import type { EChartsCoreOption } from 'echarts/core'
import { capitalize } from '../../core/text'
import type { ChartPoint, ChartSeries, ChartType } from './chartPoint'

export interface Drawing {
  type: ChartType
  labels: string[]
  series: ChartSeries<ChartPoint>[]
  /** The colours of a pie, slice by slice. */
  colors: string[]
  /** A value in words. */
  text: (value: number) => string
  scaleText: (value: number) => string
  showValues?: boolean
}

const font = { color: 'currentColor', fontFamily: 'inherit', fontSize: 12 }
/** Lines are also told apart by their marks. */
const symbols = ['circle', 'triangle', 'rect', 'diamond'].flatMap((shape) => [shape, `empty${capitalize(shape)}`])

const tooltip = ({ text }: Drawing) => ({
  trigger: 'item',
  confine: true,
  valueFormatter: (value: unknown) => (typeof value === 'number' ? text(value) : '–'),
})

const pie = ({ series, colors, text, showValues }: Drawing) => ({
  type: 'pie',
  // The slices' names need room beside it, which a phone lacks: there are their numbers, as in the legend.
  radius: '78%',
  data: series.flatMap(({ points }) =>
    points.map((point, place) => {
      // What is below nothing has no slice, but keeps its place.
      const value = Math.max(0, point?.value ?? 0)
      return { name: point?.category, value, itemStyle: { color: colors[place] }, label: { show: value > 0 } }
    }),
  ),
  itemStyle: { borderColor: '#fff', borderWidth: 1 },
  label: {
    ...font,
    formatter: ({ dataIndex, value }: { dataIndex: number; value: number }) =>
      showValues ? `${dataIndex + 1}: ${text(value)}` : String(dataIndex + 1),
  },
  labelLine: { length: 6, length2: 4 },
})

const axes = ({ type, labels, scaleText }: Drawing) => ({
  grid: { left: 4, right: 20, top: 16, bottom: 4, containLabel: true },
  xAxis: { type: 'category', data: labels, axisLabel: { ...font, hideOverlap: true }, boundaryGap: type !== 'line' },
  yAxis: {
    type: 'value',
    axisLabel: { ...font, formatter: scaleText },
    splitNumber: 4,
    ...(type === 'shares' && { max: 1, interval: 0.25 }),
  },
})

const seriesOf = ({ type, series, text, showValues }: Drawing) =>
  series.map(({ name, color, points }, index) => ({
    name,
    type: type === 'line' ? 'line' : 'bar',
    data: points.map((point) => point?.value ?? null),
    itemStyle: { color, borderColor: '#fff', borderWidth: type === 'shares' ? 1 : 0 },
    symbol: symbols[index % symbols.length],
    symbolSize: 8,
    stack: type === 'shares' ? 'all' : undefined,
    label: {
      ...font,
      show: showValues,
      position: 'top',
      formatter: ({ value }: { value: number }) => text(value),
    },
    labelLayout: type === 'line' ? { moveOverlap: 'shiftY' } : { hideOverlap: true },
    endLabel: { ...font, show: type === 'line' && series.length > 1, formatter: String(index + 1) },
  }))

/** What ECharts draws. Nothing moves: whoever prints it or looks at it again wants the figures. */
export function chartOption(drawing: Drawing): EChartsCoreOption {
  const isPie = drawing.type === 'pie'
  return {
    animation: false,
    tooltip: tooltip(drawing),
    ...(isPie ? { series: [pie(drawing)] } : { ...axes(drawing), series: seriesOf(drawing) }),
  }
}
