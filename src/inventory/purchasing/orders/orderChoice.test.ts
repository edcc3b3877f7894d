/*
 * Checks how an open choice takes in lines that others have changed, and that it reports them
 * once.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { takeOthersLines } from './orderChoice'

const line = (purchaseRequisitionItemId: number, quantity: number, partId = purchaseRequisitionItemId) => ({
  purchaseRequisitionItemId,
  quantity,
  partId,
  part: { manufacturerIdentifier: `P-${partId}` },
})

it('says what others have made of the lines since, and keeps what the person has entered in the rest', () => {
  setActivePinia(createPinia())
  const given = { lines: [1, 2, 3, 4].map((id) => ({ ...line(id, 6), include: true })) }
  const [first, second, third, fourth] = given.lines
  const lines = [{ ...first, quantity: 5 }, { ...second, price: 7 }, { ...third, include: false }, fourth]
  const chosen = { lines }
  const now = [line(1, 6), line(2, 2), line(3, 1), line(4, 6, 8), line(5, 9)]

  const news = ['P-2 (now 2 at $7)', 'P-3 (now 1)', 'P-8 (now 6)', 'P-5 (now 9)', 'P-4 (gone)']
  expect(takeOthersLines(chosen, given, now)).toEqual(news)
  expect(chosen.lines.map(({ quantity, include }) => include && quantity)).toEqual([5, 2, false, 6, 9])
  // The first call has made `now` the given state, so nothing is news any more.
  expect(takeOthersLines(chosen, given, now)).toEqual([])
})
