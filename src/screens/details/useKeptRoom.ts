import { onBeforeUnmount, onMounted, type Ref, ref } from 'vue'

/** In pixels, by the names of blocks: how high each was the last time. */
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
  let settle = () => {}
  const loaded = new Promise<void>((resolve) => (settle = resolve))

  // Asked for as the screen closes, it would make the browser work out the whole page once more.
  const size = new ResizeObserver(([{ borderBoxSize }]) => {
    const [{ blockSize }] = borderBoxSize
    // A covered block has no height.
    if (blockSize) heights.set(name, blockSize)
  })
  const content = new MutationObserver(() => {
    if (!block.value || isLoading(block.value)) return
    content.disconnect()
    size.observe(block.value)
    isUnmeasured.value = false
    room.value = undefined
    settle()
  })
  onMounted(() => block.value && content.observe(block.value, { childList: true, subtree: true }))
  onBeforeUnmount(() => {
    content.disconnect()
    size.disconnect()
    settle()
  })

  /** What was there from the start has changed nothing that could be noticed. */
  const whenLoaded = async () => {
    if (!block.value || isLoading(block.value)) await loaded
  }

  return { room, isUnmeasured, whenLoaded }
}
