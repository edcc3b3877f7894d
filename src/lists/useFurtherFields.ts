import { computed, onScopeDispose, ref, type Ref, watch } from 'vue'
import { isPrinting } from '../core/browser/printing'
import type { Schema } from '../core/schema'
import { useDevice } from '../core/stores/device'
import type { DataRecord } from '../core/types'
import type { RowLine } from '../core/views'
import { furtherFields } from '../screens/rows/rowLayout'

/** In pixels: from there on rows are columns, and a letter and what lies between two columns take so much. */
const COLUMNS_FROM = 680
const LETTER = 9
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
    const fields = furtherFields(lines.value, list.schema, rows(), isPrinting.value ? PAPER : width.value / LETTER)
    return fields.length ? [...lines.value, { fields }] : lines.value
  })
}
