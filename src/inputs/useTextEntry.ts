import { computed, inject, onBeforeUnmount, ref, type Ref } from 'vue'
import { gridKey } from '../core/contexts'

/**
 * What stands in a text field. The record takes it when the field is left, not with every letter. Until then it stays as
 * it is typed, even if the record changes meanwhile. Only inside a table every letter counts. What the browser fills in by
 * itself is told by `change` alone: nobody was in the field.
 */
export function useTextEntry(model: Ref<string | number | null | undefined>) {
  const isInGrid = inject(gridKey, false)
  const typed = ref<string | number | null>()
  const text = computed({
    get: () => (typed.value === undefined ? model.value : typed.value),
    set(entry) {
      typed.value = entry
      if (isInGrid) leave()
    },
  })

  function leave() {
    if (typed.value !== undefined) model.value = typed.value
    typed.value = undefined
  }

  onBeforeUnmount(leave)

  return { text, leave }
}
