import { type Ref, watch, type WatchSource } from 'vue'

/** For a block that shows a list or an editor: what was pressed is gone with the one, and would take the focus along. */
export function keepFocus(block: Readonly<Ref<HTMLElement | null>>, shown: WatchSource) {
  watch(shown, () => block.value?.focus({ preventScroll: true }), { flush: 'post' })
}
