import { onScopeDispose } from 'vue'
import { PATIENCE } from './inTime'
import { questions, showLasting } from './messages'

/** Whoever waits for a minute is told so, until there is an answer or the screen is gone. */
export function useLateness() {
  const ends = new Set<() => void>()
  onScopeDispose(() => ends.forEach((end) => end()))

  function begin() {
    let takeBack: (() => void) | undefined
    const timer = setInterval(() => {
      // It may be the person who has not answered yet.
      if (!questions.length) takeBack ??= showLasting('No answer has come yet. You can wait, or leave this screen.')
    }, PATIENCE)
    return () => {
      clearInterval(timer)
      takeBack?.()
    }
  }

  return async (work: () => unknown) => {
    const end = begin()
    ends.add(end)
    try {
      await work()
    } finally {
      ends.delete(end)
      end()
    }
  }
}
