import type { Component } from 'vue'
import type { DataRecord, DataValue } from '../../core/types'
import { rowValue } from '../../core/values'

export interface GridColumn {
  /** The field of a row that the column shows. */
  field: string
  title: string
  /** In pixels, at least. */
  width: number
  /** Shows what is no part of the rows, which can't be sorted by it. */
  isOwn?: boolean
  /** Compared digit by digit: stands at the right. */
  isFigure?: boolean
  /** What a cell says; without it, the value as it is. */
  text?: (value: DataValue) => DataValue
  /** Draws the cells instead. Takes the `row`, the `field` and its plain `value`. */
  component?: Component
}

/** What a cell says where no component draws it. */
export function cellText({ field, text }: GridColumn, row: DataRecord) {
  const value = rowValue(row, field)
  return text ? text(value) : value
}

/** One column of an order; further ones decide among rows that are equal in it. */
export interface ColumnSort {
  /** The column's field. */
  id: string
  desc: boolean
}

/** Rows that belong together, under a heading that closes them. */
export class GridGroup {
  constructor(
    readonly title: string,
    readonly rows: DataRecord[],
    /** What the heading says under the columns, by field. */
    readonly totals: Record<string, string> = {},
  ) {}
}

/** How many columns the title of a group takes: it reaches as far as the first total. */
export function titleSpan({ totals }: GridGroup, columns: GridColumn[]) {
  const firstTotal = columns.findIndex(({ field }, index) => index && field in totals)
  return firstTotal < 0 ? columns.length : firstTotal
}

/** Keeps the place of a row that has not been read yet. */
export const UNREAD: DataRecord = Object.freeze({})

export type GridRow = DataRecord | GridGroup
