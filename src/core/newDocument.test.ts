/*
 * Pins the clock to check how `newDocument` stamps names and creation times.
 */
import { expect, it, vi } from 'vitest'
import { newDocument } from './newDocument'

it('puts the time into the name, before its first point', () => {
  vi.useFakeTimers({ now: new Date('2026-03-05T21:00:09.045Z') })
  const now = Date.now()
  // Without a point, the pattern matches at the end, so "front" gets the time appended.
  const names = ['front.left.jpg', 'front'].map((name) => newDocument(name, '').name)
  expect(names).toEqual([`front-${now}.left.jpg`, `front-${now}`])
  expect(newDocument('', '').CreatedOn).toBe('2026-03-05T21:00:09.045Z')
})
