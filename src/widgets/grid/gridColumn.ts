import type { Component } from 'vue'
import type { DataRecord, DataValue } from '../../core/types'

export interface GridColumn {
  /** The member of a row that the column shows. */
  field: string
  title: string
  /** In pixels. */
  width?: number
  /** Compared digit by digit: stands at the right. */
  isFigure?: boolean
  /** What the cell says; without it, the value as it is. */
  text?: (value: DataValue, row: DataRecord) => DataValue
  /** Draws the cell instead of the text. Takes `row`, `field` and `value`. */
  component?: Component
}

/** Rows that belong together, under a heading of their own. */
export interface GridGroup {
  title: string
  /** What stands in the heading under each column, by field. */
  totals: DataRecord
  rows: DataRecord[]
}
