import { showLasting } from './messages'
import { createMoment } from './moment'

/** How long people wait without a word, in milliseconds. */
export const SILENCE = 8_000

const background = createMoment(false)

/** Nobody waits for what this asks for first: if it is late, nothing is said. */
export const inBackground = <Result>(ask: () => Result) => background.during(true, ask)

/** Whoever waits for an answer is told when it is late, until it has come or they have gone elsewhere. */
export function tellIfLate<Answer>(answer: Promise<Answer>) {
  if (background.now()) return answer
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
