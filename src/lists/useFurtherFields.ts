import { computed, onScopeDispose, ref, type Ref, watch } from 'vue'
import { isPrinting } from '../core/browser/printing'
import type { Schema } from '../core/schema'
import { useDevice } from '../core/stores/device'
import type { DataRecord } from '../core/types'
import type { RowLine } from '../core/views'
import { furtherFields } from '../screens/rows/rowLayout'

/** How wide a list is, in pixels, once `RowColumns` shows its fields as columns. */
const COLUMNS_FROM = 686
/** What a row needs beside its fields, in pixels: its edges, and each button behind it. */
const EDGES = 52
const BUTTON = 42
/** The usual width of a letter, in pixels. */
const LETTER = 8.9
/** How many letters of a row fit on paper, whatever the screen. */
const PAPER = 80

/**
 * The lines of rows, with further fields of theirs where a wide screen would stay empty: people at a desk compare more than
 * those who stand in a yard.
 */
export function useFurtherFields(
  lines: Readonly<Ref<RowLine[]>>,
  list: { readonly schema: Schema },
  rows: () => DataRecord[],
  screen: Readonly<Ref<HTMLElement | null>>,
  buttonCount: () => number,
) {
  const width = ref(0)
  const observer = new ResizeObserver(([{ contentRect }]) => (width.value = contentRect.width))
  watch(screen, (element) => {
    observer.disconnect()
    if (element && useDevice().isDesktop) observer.observe(element)
  })
  onScopeDispose(() => observer.disconnect())

  return computed(() => {
    if (width.value < COLUMNS_FROM && !isPrinting.value) return lines.value
    const room = isPrinting.value ? PAPER : (width.value - EDGES - buttonCount() * BUTTON) / LETTER
    const fields = furtherFields(lines.value, list.schema, rows(), room)
    return fields.length ? [...lines.value, { fields }] : lines.value
  })
}
