import type { ApiResponse } from '../types'
import { createReadEnd } from './whoAsks'

interface SentRead {
  answer: Promise<ApiResponse>
  /** Milliseconds since 1970. A device may sleep between question and answer, and its timers with it. */
  sentAt: number
  readEnd: ReturnType<typeof createReadEnd>
}

/** For how many milliseconds an answer holds. What it was sent for comes within a few answers, also on a slow line. */
const FRESH = 30_000

/** What is on its way to the first who asks for the same, by its address. */
const begun = new Map<string, SentRead>()
/** What the `readAhead` that is running has sent by now. */
let sent: typeof begun | undefined

const isFresh = ({ sentAt, readEnd }: SentRead) => !readEnd.signal.aborted && Date.now() - sentAt < FRESH

/**
 * On a slow line every answer costs the same wait, whatever it holds. This sends at once what is going to be read one
 * after the other: whoever asks for the same gets that answer, or asks again if it has failed by then. Each read has to
 * ask before it waits for anything. The function returned ends what nobody has taken.
 */
export function readAhead(...reads: (() => Promise<unknown>)[]) {
  for (const [address, read] of begun) if (!isFresh(read)) forget(address, read)

  const own: typeof begun = (sent = new Map())
  // Nobody has asked yet who could be told of a failure.
  for (const read of reads) (async () => read())().catch(() => {})
  sent = undefined
  for (const [address, read] of own) {
    begun.set(address, read)
    read.answer.catch(() => forget(address, read))
  }
  return () => own.forEach((read, address) => forget(address, read))
}

function forget(address: string, read: SentRead) {
  if (begun.get(address) !== read) return
  begun.delete(address)
  read.readEnd.end()
}

/** For the next person, nothing may be left. */
export const forgetAhead = () => begun.forEach((read, address) => forget(address, read))

function begin(send: (unwanted: AbortSignal) => Promise<ApiResponse>): SentRead {
  const readEnd = createReadEnd()
  return { answer: send(readEnd.signal), sentAt: Date.now(), readEnd }
}

/** What was sent ahead for that address, else what `send` brings. */
export function takeOrSend<Data>(
  address: string,
  send: (unwanted: AbortSignal) => Promise<ApiResponse<Data>>,
): Promise<ApiResponse<Data>> {
  const found = begun.get(address)
  begun.delete(address)
  const read = found && isFresh(found) ? { ...found } : begin(send)
  read.readEnd.passOn()
  sent?.set(address, read)
  return read.answer
}
