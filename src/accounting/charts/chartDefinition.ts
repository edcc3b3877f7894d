import type { ChartPoint } from '../../widgets/chart/chartPoint'
import type { CardParameters, QueryCondition, QueryOperation } from '../../core/types'
import type { FigureDefinition, ViewDefinition } from '../../core/views'

/** A chart as the service describes it. */
export interface ChartDefinition extends FigureDefinition {
  series: {
    /** A "pie", a "line", or columns. */
    type: string
    /** The field of a row that is drawn, or added up. */
    field: string
    /** The field whose values have a line each. */
    secondaryField?: string
    /** Rows that share this field are one point: a "count" of them, or their "sum". */
    aggregate?: { aggregate: string; field: string }
    labels?: { visible?: boolean }
    colors?: string[]
    /** Of the numbers beside the lines, as "N0". */
    axisLabelFormat?: string
  }
  category?: { field: string }
  /** The path from the rows of the chart to the records that saved queries are about. */
  entityPrefix?: string
  parameters?: CardParameters & { currentYear?: boolean; currentMonth?: boolean; yearsBack?: number }
  details?: ViewDefinition['details'] & {
    /** What all records behind a point share. */
    filterProperty?: string
  }
  /** False: points from the last time are too old. */
  caching?: boolean
}

export interface DrawnPoint extends ChartPoint {
  /** What its records have in common. */
  conditions: QueryCondition[]
}

export interface DrawnChart {
  points: DrawnPoint[]
  /** What the points answer. */
  asked: QueryOperation
}

export const isDrawnChart = (value: unknown): value is DrawnChart =>
  typeof value === 'object' && value !== null && 'points' in value && Array.isArray(value.points) && 'asked' in value
