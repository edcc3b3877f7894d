import {
  createSortedRowModel,
  functionalUpdate,
  rowSortingFeature,
  sortFn_alphanumeric,
  sortFn_datetime,
  sortFn_text,
  type SortingState,
  tableFeatures,
  useTable,
} from '@tanstack/vue-table'
import { computed, type Ref } from 'vue'
import { rowValue } from '../../core/values'
import type { GridColumn, GridRow } from './gridColumn'

const features = tableFeatures({
  rowSortingFeature,
  sortedRowModel: createSortedRowModel(),
  sortFns: { alphanumeric: sortFn_alphanumeric, datetime: sortFn_datetime, text: sortFn_text },
})

interface SortedGrid {
  readonly columns: GridColumn[]
  readonly rows: GridRow[]
  readonly isSorted?: boolean
}

/** The rows of a grid in the order that its headings ask for, unless they come in that order already. */
export function useSortedRows(grid: SortedGrid, sorting: Ref<SortingState>) {
  const table = useTable({
    features,
    data: computed(() => (grid.isSorted ? [] : grid.rows)),
    columns: computed(() =>
      grid.columns.map(({ field }) => ({
        id: field,
        accessorFn: (row: GridRow) => rowValue(row, field),
        sortUndefined: 'last' as const,
      })),
    ),
    sortDescFirst: false,
    enableSortingRemoval: false,
    state: computed(() => ({ sorting: sorting.value })),
    onSortingChange: (change) => (sorting.value = functionalUpdate(change, sorting.value)),
  })

  const sortedRows = computed(() =>
    grid.isSorted ? grid.rows : table.getRowModel().rows.map(({ original }) => original),
  )

  function directionOf(field: string) {
    const direction = table.getColumn(field)?.getIsSorted()
    if (direction) return direction === 'asc' ? 'ascending' : 'descending'
  }

  /** Turns the order round when it is that column's already. With the Shift key the column comes after the others. */
  const sortBy = (field: string, event: MouseEvent) => table.getColumn(field)?.getToggleSortingHandler()?.(event)

  return { sortedRows, directionOf, sortBy }
}
