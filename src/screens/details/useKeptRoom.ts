import { onBeforeUnmount, onMounted, type Ref, ref } from 'vue'

/** In pixels, by the names of blocks: how high each was when a screen with it was left. */
const heights = new Map<string, number>()

const isLoading = (block: HTMLElement) => Boolean(block.querySelector('.block-body:empty, [aria-label=Loading]'))

/**
 * What stands below a block must not move under the finger. So while the block loads, it has the `room` that it took the
 * last time, for this record or another of its kind; before there was one, that of `atFirst`. Without either, `isUnmeasured`
 * says that nobody knows yet where anything below it will stand.
 */
export function useKeptRoom(block: Readonly<Ref<HTMLElement | undefined>>, name: string, atFirst?: number) {
  const room = ref(heights.get(name) ?? atFirst)
  const isUnmeasured = ref(room.value === undefined)
  let isComplete = false

  const observer = new MutationObserver(() => {
    if (!block.value || isLoading(block.value)) return
    observer.disconnect()
    isComplete = true
    isUnmeasured.value = false
    room.value = undefined
  })
  onMounted(() => block.value && observer.observe(block.value, { childList: true, subtree: true }))

  onBeforeUnmount(() => {
    observer.disconnect()
    if (block.value && isComplete) heights.set(name, block.value.offsetHeight)
  })

  return { room, isUnmeasured }
}
