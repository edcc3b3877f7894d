/*
 * Follows a transaction through its correction: whether its month allows one, how amounts change
 * on both sides, which pairs count as corrected and what is sent for a pair. Most tests compare a
 * corrected copy with the stored transaction, since signs and changes are judged by the stored
 * one.
 */
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { deepCopy } from '../../core/values'
import {
  correctedPairs,
  isCurrentMonth,
  setAmount,
  storePair,
  type Transaction,
  type TransactionLine,
} from './transaction'

/**
 * A negative amount makes a credit line, any other a debit line.
 */
const line = (id: number, detailName: string, amount: number): TransactionLine => ({
  financialTransactionDetailId: id,
  financialTransactionDetailTypeId: amount < 0 ? 1 : 2,
  financialTransactionDetailCostTypeId: 3,
  detailName,
  detailDate: '2027-03-05',
  transactionCurrencyValue: amount,
  glCode: `${id}00`,
})
const transactionOf = (...lines: TransactionLine[]): Transaction => ({
  financialTransactionHeaderId: 7,
  transactionDate: '2027-03-05',
  lines: Object.fromEntries(lines.map((line, place) => [place, line])),
})
const amounts = ({ lines }: Transaction) =>
  Object.values(lines).map(({ transactionCurrencyValue }) => transactionCurrencyValue)
const part = [line(1, 'Part Usage', -40), line(2, 'Part Usage', 40)]
const tax = [line(3, 'Tax', -3), line(4, 'Tax', 3)]

it.each([
  ['2027-03-31', true],
  ['2027-02-28', false],
  ['2026-03-05', false],
])('corrects a cost of %s in March 2027: %s', (transactionDate, isOpen) => {
  // `Date` counts months from 0, so 2 is March.
  expect(isCurrentMonth({ ...transactionOf(), transactionDate }, new Date(2027, 2, 1))).toBe(isOpen)
})

it('keeps both sides of a cost level, whatever they are called', () => {
  const one = transactionOf(line(1, 'Wages', -40), line(2, 'Labor', 40))
  // With two lines in all, both belong together even under different names. With four, as below,
  // the name decides.
  setAmount(one.lines[1], 25, one, deepCopy(one))
  expect(amounts(one)).toEqual([-25, 25])
  // `setAmount` writes into the lines, so the shared ones are copied first.
  const two = transactionOf(...deepCopy([...part, ...tax]))
  setAmount(two.lines[2], -1.5, two, deepCopy(two))
  expect(amounts(two)).toEqual([-40, 40, -1.5, 1.5])
})

it('still takes a cost back after its amount was emptied and typed anew', () => {
  // A cost taken back: the credit is above zero and the debit below.
  const credit = { ...line(1, 'Part Usage', 40), financialTransactionDetailTypeId: 1 }
  const debit = { ...line(2, 'Part Usage', -40), financialTransactionDetailTypeId: 2 }
  const stored = transactionOf(credit, debit)
  const corrected = deepCopy(stored)
  // At 0 the line has lost its sign. The stored 40 still tells that the credit stays above zero,
  // where its type alone would give -25.
  for (const amount of [0, 25]) setAmount(corrected.lines[0], amount, corrected, stored)
  expect(amounts(corrected)).toEqual([25, -25])
})

it('sends each corrected cost once, and the first one in any case', async () => {
  const put = vi.spyOn(ApiService, 'put').mockResolvedValue(answer({}))
  const stored = transactionOf(...part, ...tax)
  const corrected = deepCopy(stored)
  // Nothing differs yet, but the first cost goes along.
  expect(correctedPairs(corrected, stored)).toEqual([part])
  corrected.lines[3].glCode = '9'
  // This changes both tax lines, which still make one pair, so there are two pairs with the first
  // cost.
  setAmount(corrected.lines[3], 2, corrected, stored)
  const pairs = correctedPairs(corrected, stored)
  expect(pairs).toHaveLength(2)
  await storePair(pairs[1], corrected)
  // Only the amount of the credit is sent: 2 became -2 on that side. The new GL code stays on the
  // debit.
  expect(put).toHaveBeenCalledWith('/accounting/financialtransactions/7', {
    DebitFinancialTransactionDetailId: 4,
    CreditFinancialTransactionDetailId: 3,
    TransactionDate: '2027-03-05',
    DetailDate: '2027-03-05',
    DebitGlCode: '9',
    CreditGlCode: '300',
    CreditTransactionCurrencyValue: -2,
  })
})
