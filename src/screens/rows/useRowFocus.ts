import { nextTick, ref, type Ref } from 'vue'

const nextFrame = () => new Promise(requestAnimationFrame)

/**
 * The focus in the rows of a list. The Tab key stops at one row and passes the others by, or nobody without a mouse would
 * ever get through a long list to the commands below it. The arrow keys lead from row to row.
 */
export function useRowFocus(list: Readonly<Ref<HTMLElement | null>>) {
  /** The row where the Tab key stops. */
  const tabStop = ref(0)

  const rowElements = () => [...(list.value?.querySelectorAll('.list-row') ?? [])]

  /** Only whoever comes into the list by keyboard is told how to get around in it. */
  let told: Element | undefined
  function tell({ target, relatedTarget }: FocusEvent) {
    told?.removeAttribute('aria-description')
    told = undefined
    const isWithin = relatedTarget instanceof Node && list.value?.contains(relatedTarget)
    if (isWithin || !(target instanceof Element) || !target.matches(':focus-visible')) return
    told = target
    told.setAttribute('aria-description', 'The up and down arrow keys lead to the other rows.')
  }

  function followFocus(event: FocusEvent) {
    const { target } = event
    if (target instanceof Element) tabStop.value = rowElements().findIndex((row) => row.contains(target))
    tell(event)
  }

  const focusRow = (row: number) => rowElements()[row]?.querySelector<HTMLElement>('a, button')?.focus()

  /** Back from a record: to its row, or to the one that has taken its place. */
  async function returnTo(row: number) {
    await nextTick()
    const element = rowElements()[row]
    element?.scrollIntoView({ block: 'center' })
    element?.querySelector('a')?.focus({ preventScroll: true })
    // Only once it is drawn does a block of rows have its real height.
    await nextFrame()
    await nextFrame()
    element?.scrollIntoView({ block: 'center' })
  }

  return { tabStop, followFocus, focusRow, returnTo }
}
