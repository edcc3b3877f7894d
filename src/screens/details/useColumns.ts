import { onScopeDispose, type Ref, ref, watch } from 'vue'

/** In pixels. Narrower ones would cut off much of what a block shows. */
const NARROWEST = 720

/**
 * Puts the parts of a screen side by side where there is room, into a grid whose rows are a pixel high: each goes where the
 * page ends first, and stays in that column, however high the others become. One that is `whole` takes all columns.
 */
export function useColumns(screen: Readonly<Ref<HTMLElement | null>>) {
  const count = ref(1)
  let columnOf = new WeakMap<Element, number>()
  watch(count, () => (columnOf = new WeakMap()))

  function arrange() {
    const { clientWidth = 0, children = [] } = screen.value ?? {}
    count.value = Math.max(1, Math.floor(clientWidth / NARROWEST))
    if (count.value === 1) return
    const parts = [...children].filter((part) => part instanceof HTMLElement)
    const heights = parts.map(({ offsetHeight }) => offsetHeight)

    const ends = Array<number>(count.value).fill(1)
    parts.forEach((part, index) => {
      // A part that doesn't show yet gets its place when it does.
      if (!heights[index]) return
      const isWhole = part.classList.contains('whole')
      const column = columnOf.get(part) ?? ends.indexOf(Math.min(...ends))
      if (!isWhole) columnOf.set(part, column)
      const top = isWhole ? Math.max(...ends) : ends[column]
      const end = top + heights[index]
      if (isWhole) ends.fill(end)
      else ends[column] = end
      const gridArea = isWhole ? `${top} / 1 / ${end} / -1` : `${top} / ${column + 1} / ${end}`
      Object.assign(part.style, { gridArea, visibility: 'visible' })
    })
  }

  const sizes = new ResizeObserver(arrange)
  const parts = new MutationObserver((changes) => {
    for (const part of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (part instanceof Element) sizes.observe(part)
    }
    arrange()
  })

  watch(
    screen,
    (element) => {
      sizes.disconnect()
      parts.disconnect()
      if (!element) return
      parts.observe(element, { childList: true })
      for (const observed of [element, ...element.children]) sizes.observe(observed)
    },
    { flush: 'post' },
  )
  onScopeDispose(() => {
    sizes.disconnect()
    parts.disconnect()
  })

  return count
}
