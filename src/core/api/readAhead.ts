import type { ApiResponse } from '../types'

/** What is on its way to the first who asks for the same, by its address. */
const begun = new Map<string, Promise<ApiResponse>>()
/** While reads are being sent ahead: those of them. */
let sent: typeof begun | undefined

/**
 * On a slow line every answer costs the same wait, whatever it holds. This sends at once what is going to be read one
 * after the other: whoever asks for the same gets that answer, or asks again if it has failed by then. Each read has to
 * ask before it waits for anything. The function returned forgets what nobody has taken, before it is old.
 */
export function readAhead(...reads: (() => Promise<unknown>)[]) {
  const own: typeof begun = (sent = new Map())
  // Nobody has asked yet who could be told of a failure.
  for (const read of reads) read().catch(() => {})
  sent = undefined
  for (const [address, answer] of own) {
    begun.set(address, answer)
    answer.catch(() => forget(address, answer))
  }
  return () => own.forEach((answer, address) => forget(address, answer))
}

function forget(address: string, answer: Promise<ApiResponse>) {
  if (begun.get(address) === answer) begun.delete(address)
}

/** For the next person, nothing may be left. */
export const forgetAhead = () => begun.clear()

/** What was sent ahead for that address, else what `send` brings. */
export function takeOrSend<Data>(address: string, send: () => Promise<ApiResponse<Data>>): Promise<ApiResponse<Data>> {
  const answer = begun.get(address) ?? send()
  begun.delete(address)
  sent?.set(address, answer)
  return answer
}
