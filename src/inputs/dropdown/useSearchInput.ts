import { onScopeDispose, ref } from 'vue'
import type { DataRecord } from '../../core/types'
import type { DropDownProps } from './dropDownProps'

const SEARCH_PAUSE = 400

/** The text in the search box. Options at hand are searched with every letter, others when the person has paused. */
export function useSearchInput(
  props: Readonly<DropDownProps>,
  meantBy: (text: string, isSearched: boolean) => DataRecord | undefined,
  search: (text: string) => Promise<void>,
) {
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

  /** What somebody means who types and goes on, if it is at hand. */
  function typedOption() {
    const text = searchInput.value
    return text ? meantBy(text, !searching.value) : undefined
  }

  async function findTyped() {
    if (typedOption()) return typedOption()
    if (pause) run()
    await running
    return typedOption()
  }

  /** There are other options to search in. */
  function searchAgain() {
    if (searchInput.value) run()
  }

  /** The next opening begins with all options. */
  function endSearch() {
    if (!searchInput.value) return
    searchInput.value = ''
    run()
  }

  onScopeDispose(() => clearTimeout(pause))

  return { searchInput, searching, handleInput, typedOption, findTyped, searchAgain, endSearch }
}
