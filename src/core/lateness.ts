import { showLasting } from './messages'

/** How long people wait without a word, in milliseconds. */
export const SILENCE = 8_000

let isBackground = false

/** Nobody waits for what this asks for first: if it is late, nothing is said. */
export function inBackground<Result>(ask: () => Result) {
  const before = isBackground
  isBackground = true
  try {
    return ask()
  } finally {
    isBackground = before
  }
}

/** Whoever waits for an answer is told when it is late, until it has come or they have gone elsewhere. */
export function tellIfLate<Answer>(answer: Promise<Answer>) {
  if (isBackground) return answer
  const { href } = location
  let takeBack: (() => void) | undefined
  const timer = setTimeout(() => {
    if (location.href === href) takeBack = showLasting('No answer yet. The line may be weak; still trying …')
  }, SILENCE)
  return answer.finally(() => {
    clearTimeout(timer)
    takeBack?.()
  })
}
