import { onScopeDispose, ref } from 'vue'
import type { DropDownProps } from './dropDownProps'

const SEARCH_PAUSE = 400

/** The text in the search box. Options at hand are searched with every letter, others when the person has paused. */
export function useSearchInput(props: Readonly<DropDownProps>, search: (text: string) => Promise<void>) {
  const searchInput = ref('')
  let pause: ReturnType<typeof setTimeout> | undefined
  let running = Promise.resolve()
  const searching = ref(false)

  function run() {
    clearTimeout(pause)
    pause = undefined
    const own = search(searchInput.value).finally(() => {
      if (running === own && !pause) searching.value = false
    })
    running = own
  }

  function handleInput(text: string) {
    searchInput.value = text
    searching.value = true
    clearTimeout(pause)
    const isAtHand = (props.data ?? props.resource?.data) && !props.useCustomQueryHandler
    if (isAtHand) run()
    else pause = setTimeout(run, SEARCH_PAUSE)
  }

  /** Whoever presses Enter means what he has typed. Resolves to whether the options are those of his text. */
  async function finishSearch() {
    const isLate = Boolean(pause)
    if (isLate) run()
    await running
    return !isLate || !props.useCustomQueryHandler
  }

  /** The next opening begins with all options, except where the host holds those of the last search. */
  function endSearch() {
    if (props.useCustomQueryHandler || !searchInput.value) return
    searchInput.value = ''
    run()
  }

  onScopeDispose(() => clearTimeout(pause))

  return { searchInput, searching, handleInput, finishSearch, endSearch }
}
