import { constants } from '../../core/constants'
import { sum } from '../../core/values'

/** One figure of a chart: a slice, a column, or a place on a line. */
export interface ChartPoint {
  /** What the slice is called, or what stands below the column. */
  category: string
  /** Null leaves a gap. */
  value: number | null
  /** The line that it is on, or the columns that it belongs to, where there are several. */
  series?: string
  color?: string
}

/** Columns stand side by side; "shares" are columns that are stacked to 100 %. */
export type ChartType = 'pie' | 'column' | 'shares' | 'line'

const { QUENLO_TEAL, QUENLO_GREEN, QUENLO_BLUE, QUENLO_YELLOW, QUENLO_RED, QUENLO_GREY } = constants.Config.Colors
export const palette = [
  ...[QUENLO_TEAL, QUENLO_GREEN, QUENLO_BLUE, QUENLO_YELLOW, QUENLO_RED, QUENLO_GREY],
  ...['#4B0082', '#000000', '#7FFFD4', '#FF8C00'],
]

export interface ChartSeries<Point> {
  name?: string
  color: string
  /** In the order of the labels. */
  points: (Point | undefined)[]
}

/** The points by their series. Each stands at its own label, whatever others there are. */
export function arrange<Point extends ChartPoint>(points: Point[], categories?: string[]) {
  const names = [...new Set(points.map(({ series }) => series))]
  const isOne = names.length < 2 && !categories
  // Two slices may be called the same.
  const labels = isOne ? points.map(({ category }) => category) : (categories ?? namesOf(points))
  const series = names.map((name, index): ChartSeries<Point> => {
    const own = points.filter((point) => point.series === name)
    return {
      name,
      color: own.find(({ color }) => color)?.color ?? palette[index % palette.length],
      points: isOne ? own : labels.map((label) => own.find(({ category }) => category === label)),
    }
  })
  return { labels, series }
}

/** The labels as they come, but numbers by their size: one series may begin later than another. */
function namesOf(points: ChartPoint[]) {
  const names = [...new Set(points.map(({ category }) => category))]
  return names.every(Number) ? names.sort((one, other) => Number(one) - Number(other)) : names
}

/** Each point as its part of all points at the same label. */
export function asShares<Point extends ChartPoint>(points: Point[]): Point[] {
  return points.map((point) => {
    const total = sum(points.filter(({ category }) => category === point.category).map(({ value }) => value ?? 0))
    return { ...point, value: total && point.value !== null ? point.value / total : null }
  })
}
