/*
 * Follows a read that is sent before anybody asks for it: the first to ask takes it over, and age,
 * failure or the end of its taker's signal finishes it. Numbered answers and the count of fetch
 * calls show which request each reader got.
 */
import { expect, it, vi } from 'vitest'
import { ApiHttpClient } from './ApiHttpClient'
import { NotWanted } from './NoAnswer'
import { readAhead } from './readAhead'
import { serve } from './server.fixture'
import { askUntil } from './whoAsks'

const read = async () => (await ApiHttpClient.get('/assets/assets')).data

it('hands what it has begun to the first who asks, and lets everybody else ask for themselves', async () => {
  let asked = 0
  serve(() => ({ body: `answer ${++asked}` }))
  readAhead(read)
  expect(await Promise.all([read(), read()])).toEqual(['answer 1', 'answer 2'])

  // This third request is dropped before anybody takes it, so the next read has to send a fourth.
  const forget = readAhead(read)
  forget()
  expect(await read()).toBe('answer 4')
})

it('hands nobody what is no longer new', async () => {
  let asked = 0
  serve(() => ({ body: `answer ${++asked}` }))
  readAhead(read)
  // A minute is past the 30,000 milliseconds for which an answer holds. Only Date is faked, so
  // real timers keep running.
  vi.useFakeTimers({ now: Date.now() + 60_000, toFake: ['Date'] })
  expect(await read()).toBe('answer 2')
  vi.useRealTimers()
})

it('keeps a failure to itself: who needs the answer asks again', async () => {
  const fetch = serve(() => ({ body: 'here' }))
  fetch.mockRejectedValueOnce(new Error('no line'))
  // Throws before there is a promise: readAhead has to catch that too, and still start the read
  // behind it.
  const fail = () => {
    throw new Error('no such record')
  }
  readAhead(fail, read)
  // Gives the rejection time to reach readAhead's own handler, which drops the failed read.
  await new Promise((later) => setTimeout(later))
  expect(await read()).toBe('here')
  expect(fetch).toHaveBeenCalledTimes(2)
})

it('ends a read with whoever waits for it, and sends it no second time', async () => {
  const fetch = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(
      (_url, { signal } = {}) =>
        new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(signal.reason))),
    )
  const [menu, list] = [new AbortController(), new AbortController()]
  askUntil(menu.signal, () => readAhead(read))
  const taken = askUntil(list.signal, read)
  // The read sent ahead is taken by now, so this one sends its own, tied to the menu's signal.
  const others = askUntil(menu.signal, read)
  menu.abort()
  await expect(others).rejects.toThrow(NotWanted)
  // Had the taken read already failed, it would win the race, as it is listed first.
  expect(await Promise.race([taken, 'goes on'])).toBe('goes on')

  list.abort()
  await expect(taken).rejects.toThrow(NotWanted)
  expect(fetch).toHaveBeenCalledTimes(2)
})
