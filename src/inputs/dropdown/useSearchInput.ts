import { onScopeDispose, ref } from 'vue'
import type { DropDownProps } from './dropDownProps'

const SEARCH_PAUSE = 400

/** The text in the search box. Options at hand are searched with every letter, others when the person has paused. */
export function useSearchInput(props: Readonly<DropDownProps>, search: (text: string) => Promise<void>) {
  const searchInput = ref('')
  let pause: ReturnType<typeof setTimeout> | undefined
  let running = Promise.resolve()

  function run() {
    clearTimeout(pause)
    pause = undefined
    running = search(searchInput.value)
  }

  function handleInput(text: string) {
    searchInput.value = text
    clearTimeout(pause)
    const isAtHand = (props.data ?? props.resource?.data) && !props.useCustomQueryHandler
    if (isAtHand) run()
    else pause = setTimeout(run, SEARCH_PAUSE)
  }

  /** Whoever presses Enter means what he has typed. */
  async function finishSearch() {
    if (pause) run()
    await running
  }

  /** The next opening begins with all options, except where the host holds those of the last search. */
  function endSearch() {
    if (props.useCustomQueryHandler || !searchInput.value) return
    searchInput.value = ''
    run()
  }

  onScopeDispose(() => clearTimeout(pause))

  return { searchInput, handleInput, finishSearch, endSearch }
}
