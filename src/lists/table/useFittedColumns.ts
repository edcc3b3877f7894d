import { computed, ref, watch } from 'vue'
import { useDevice } from '../../core/stores/device'
import type { DataRecord } from '../../core/types'
import { rowValue } from '../../core/values'
import type { GridColumn } from '../../widgets/grid/gridColumn'

/** In pixels: usual letters, wide and bold ones, the space around a text, and what a heading needs for its arrow. */
const LETTER = 8
const WIDE_LETTER = 10
const BOLD_LETTER = 9
const AROUND = 26
const ARROW = 18
/** How much larger the letters of phones and tablets are. */
const TOUCHED = 16 / 14
const WIDEST = 320
/** So many rows tell how long the texts of a column are. */
const SAMPLE_SIZE = 100

/** The letters of the longer line when a heading takes two. */
function headingLength(title: string) {
  const words = title.split(' ')
  const lengths = words.map((_, place) =>
    Math.max(words.slice(0, place).join(' ').length, words.slice(place).join(' ').length),
  )
  return Math.min(...lengths)
}

function textWidth(text: string) {
  const wide = text.match(/[A-Z\d]/g)?.length ?? 0
  return wide * WIDE_LETTER + (text.length - wide) * LETTER
}

function fittingWidth({ field, title, text }: GridColumn, rows: DataRecord[], size: number) {
  const values = rows.map((row) => rowValue(row, field))
  const widths = values.map((value) => textWidth(String((text ? text(value) : value) ?? '')))
  const heading = headingLength(title) * BOLD_LETTER + ARROW
  return Math.min(Math.max(heading, ...widths) * size + AROUND, WIDEST)
}

/**
 * Columns as wide as the texts of the rows that came last. None gets narrower again: the headings would move away
 * from under the mouse of whoever sorts by them.
 */
export function useFittedColumns(columns: () => GridColumn[], rows: () => DataRecord[]) {
  const device = useDevice()
  const widths = ref<Record<string, number>>({})

  watch(
    [columns, rows],
    () => {
      const sample = rows().slice(0, SAMPLE_SIZE)
      if (!sample.length) return
      for (const column of columns().filter(({ component }) => !component)) {
        widths.value[column.field] = Math.max(
          widths.value[column.field] ?? 0,
          fittingWidth(column, sample, device.isDesktop ? 1 : TOUCHED),
        )
      }
    },
    { immediate: true },
  )

  return computed(() => columns().map((column) => ({ ...column, width: widths.value[column.field] ?? column.width })))
}
