import { computed, onBeforeUnmount, ref, type Ref } from 'vue'

/**
 * What stands in a text field. The record takes it when the field is left, not with every letter. Until then it stays as
 * it is typed, even if the record changes meanwhile.
 */
export function useTextEntry(model: Ref<string | number | null | undefined>) {
  const typed = ref<string | number | null>()
  const text = computed({
    get: () => (typed.value === undefined ? model.value : typed.value),
    set: (entry) => (typed.value = entry),
  })

  function leave() {
    if (typed.value !== undefined) model.value = typed.value
    typed.value = undefined
  }

  onBeforeUnmount(leave)

  return { text, leave }
}
