import { onBeforeUnmount, onMounted, type Ref, ref } from 'vue'

/** In pixels, by the names of blocks: how high each was when a screen with it was left. */
const heights = new Map<string, number>()
/** In milliseconds. Nobody waits longer for a block to learn how high it is. */
const PATIENCE = 1000

const isLoading = (block: HTMLElement) => Boolean(block.querySelector('.block-body:empty, [aria-label=Loading]'))

/**
 * What stands below a block must not move under the finger. So while the block loads, it has the `room` that it took the
 * last time, for this record or another of its kind. Before there was one, it has that of `atFirst`, or `isFirst` tells that
 * nothing can stand below it yet.
 */
export function useKeptRoom(block: Readonly<Ref<HTMLElement | undefined>>, name: string, atFirst?: number) {
  const room = ref(heights.get(name) ?? atFirst)
  const isFirst = ref(room.value === undefined)
  let isKnown = false

  function settle() {
    observer.disconnect()
    clearTimeout(timer)
    isKnown = true
    isFirst.value = false
    room.value = undefined
  }
  const observer = new MutationObserver(() => block.value && !isLoading(block.value) && settle())
  const timer = isFirst.value ? setTimeout(settle, PATIENCE) : undefined
  onMounted(() => block.value && observer.observe(block.value, { childList: true, subtree: true }))

  onBeforeUnmount(() => {
    if (block.value && isKnown) heights.set(name, block.value.offsetHeight)
    settle()
  })

  return { room, isFirst }
}
