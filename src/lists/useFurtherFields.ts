import { computed, onScopeDispose, ref, type Ref, watch } from 'vue'
import { isPrinting } from '../core/browser/printing'
import type { Schema } from '../core/schema'
import { useDevice } from '../core/stores/device'
import type { DataRecord } from '../core/types'
import type { RowLine } from '../core/views'
import { furtherFields } from '../screens/rows/rowLayout'

/** In pixels: from there on rows are columns, and their edges, a button behind them and a letter take so much. */
const COLUMNS_FROM = 680
const EDGES = 52
const BUTTON = 42
const LETTER = 8.9
/** In letters, how much of them paper has room for, whatever the screen. */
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
