import { computed, type Ref } from 'vue'
import type { DataValue } from '../../core/types'
import { rowValue } from '../../core/values'
import type { ColumnSort, GridColumn, GridRow } from './gridColumn'

interface SortedGrid {
  readonly columns: GridColumn[]
  readonly rows: GridRow[]
  readonly isSorted?: boolean
}

/** "Bay 9" stands before "Bay 10". */
const texts = new Intl.Collator('en-US', { numeric: true })
const isNumeric = (value: DataValue) => typeof value === 'number' || value instanceof Date

function compare(one: DataValue, other: DataValue) {
  return isNumeric(one) && isNumeric(other) ? Number(one) - Number(other) : texts.compare(String(one), String(other))
}

/** Whatever the direction, rows without a value come last. */
function compareRows(one: GridRow, other: GridRow, { id, desc }: ColumnSort) {
  const [a, b] = [rowValue(one, id) ?? null, rowValue(other, id) ?? null]
  if (a === null || b === null) return Number(a === null) - Number(b === null)
  return desc ? compare(b, a) : compare(a, b)
}

/** The rows of a grid in the order that its headings ask for, unless they come in that order already. */
export function useSortedRows(grid: SortedGrid, sorting: Ref<ColumnSort[]>) {
  const sortedRows = computed(() =>
    grid.isSorted || !sorting.value.length
      ? grid.rows
      : grid.rows.toSorted((one, other) => {
          for (const sort of sorting.value) {
            const order = compareRows(one, other, sort)
            if (order) return order
          }
          return 0
        }),
  )

  function directionOf(field: string) {
    const sort = sorting.value.find(({ id }) => id === field)
    return sort && (sort.desc ? 'descending' : 'ascending')
  }

  /** Sorts by the column, or turns its order round. With the Shift key it comes after the other columns. */
  function sortBy(field: string, { shiftKey }: MouseEvent) {
    const sort = { id: field, desc: directionOf(field) === 'ascending' }
    const isThere = sorting.value.some(({ id }) => id === field)
    if (!shiftKey) sorting.value = [sort]
    else if (isThere) sorting.value = sorting.value.map((one) => (one.id === field ? sort : one))
    else sorting.value = [...sorting.value, sort]
  }

  return { sortedRows, directionOf, sortBy }
}
