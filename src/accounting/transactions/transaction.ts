import { ApiService, segment } from '../../core/api/ApiService'
import { readDate } from '../../core/dates'
import type { DataRecord, QueryOperation } from '../../core/types'
import { isSame } from '../../screens/saving/typedChanges'

/** One side of a cost: each stands in the books twice, as a credit and as a debit of the same name. */
export interface TransactionLine extends DataRecord {
  financialTransactionDetailId: number
  financialTransactionDetailTypeId: number
  financialTransactionDetailCostTypeId: number | null
  detailName: string
  detailDate: Date | string | null
  /** Below zero on the credit side; where a cost is taken back, on the debit side. */
  transactionCurrencyValue: number
  glCode: string | null
}

export interface Transaction {
  financialTransactionHeaderId: number
  transactionDate: Date | string | null
  /** By their places. */
  lines: Record<string, TransactionLine>
}

const CREDIT = 1
export const isCredit = (line: TransactionLine) => line.financialTransactionDetailTypeId === CREDIT

const withLines: QueryOperation = {
  expands: [
    {
      name: 'FinancialTransactionDetails',
      expands: [
        { name: 'FinancialTransactionDetailCostType' },
        { name: 'FinancialTransactionDetailType' },
        { name: 'Site' },
        { name: 'SiteCurrency.CurrencyCode' },
      ],
    },
  ],
}

export async function fetchTransaction(headerId: number): Promise<Transaction> {
  const path = `/accounting/financialtransactions/getbyheader/${segment(headerId)}`
  const { financialTransactionHeader } = (await ApiService.get(path, withLines)).data
  const { transactionDate, financialTransactionDetails } = financialTransactionHeader
  return { financialTransactionHeaderId: headerId, transactionDate, lines: { ...financialTransactionDetails } }
}

/** Only the costs of this month can be corrected. */
export function isCurrentMonth({ transactionDate }: Transaction, today = new Date()) {
  const date = readDate(transactionDate)
  return date.getFullYear() === today.getFullYear() && date.getMonth() === today.getMonth()
}

/** The lines of the same cost. */
function pairOf({ detailName }: TransactionLine, { lines }: Transaction) {
  const all = Object.values(lines)
  return all.length <= 2 ? all : all.filter((line) => line.detailName === detailName)
}

/** Each cost that these lines belong to, with both of its sides. */
export function pairsOf(lines: TransactionLine[], transaction: Transaction) {
  const firstLines = new Set(lines.map((line) => pairOf(line, transaction)[0]))
  return [...firstLines].map((line) => pairOf(line, transaction))
}

/** Corrected, an amount keeps the sign that it is stored with: what takes a cost back must not become another cost. */
export function isBelowZero(line: TransactionLine, stored: Transaction) {
  const isSameLine = (one: TransactionLine) => one.financialTransactionDetailId === line.financialTransactionDetailId
  const amount = Object.values(stored.lines).find(isSameLine)?.transactionCurrencyValue
  return amount ? amount < 0 : isCredit(line)
}

export function setAmount(line: TransactionLine, amount: number, transaction: Transaction, stored: Transaction) {
  for (const one of pairOf(line, transaction)) {
    one.transactionCurrencyValue = isBelowZero(one, stored) ? -Math.abs(amount) || 0 : Math.abs(amount)
  }
}

export function setDate(line: TransactionLine, date: TransactionLine['detailDate'], transaction: Transaction) {
  for (const one of pairOf(line, transaction)) one.detailDate = date
}

/** Each cost that has been corrected. The first one always goes along: it takes the date of the transaction with it. */
export function correctedPairs(transaction: Transaction, stored?: Transaction) {
  const corrected = Object.entries(transaction.lines).filter(
    ([place, line], index) => index === 0 || !isSame(line, stored?.lines[place]),
  )
  return pairsOf(
    corrected.map(([, line]) => line),
    transaction,
  )
}

export function storePair(pair: TransactionLine[], { financialTransactionHeaderId, transactionDate }: Transaction) {
  const credit = pair.find(isCredit)
  const debit = pair.find((line) => !isCredit(line))
  return ApiService.put(`/accounting/financialtransactions/${segment(financialTransactionHeaderId)}`, {
    DebitFinancialTransactionDetailId: debit?.financialTransactionDetailId,
    CreditFinancialTransactionDetailId: credit?.financialTransactionDetailId,
    TransactionDate: transactionDate,
    DetailDate: credit?.detailDate,
    DebitGlCode: debit?.glCode,
    CreditGlCode: credit?.glCode,
    CreditTransactionCurrencyValue: credit?.transactionCurrencyValue,
  })
}
