import { inject, type Ref, watch } from 'vue'
import { formHostKey } from '../core/contexts'

/** A refused Save leads to the first faulty field of its screen, if that stands in here: only one of all may move. */
export function useFaultInSight(root: Readonly<Ref<HTMLElement | null>>) {
  const host = inject(formHostKey, undefined)
  watch(
    () => host?.refusedSaves,
    (count) => {
      if (!count) return
      const first = (root.value?.closest('.screen, .q-dialog') ?? root.value)?.querySelector('.danger')
      if (!first || !root.value?.contains(first)) return
      first.scrollIntoView({ block: 'center' })
      const control =
        first.querySelector('label')?.control ?? first.querySelector<HTMLElement>('input, textarea, button')
      control?.focus({ preventScroll: true })
    },
    { flush: 'post' },
  )
}
