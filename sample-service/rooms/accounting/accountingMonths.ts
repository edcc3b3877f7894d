import { asRecord, type Call } from '../../call.ts'
import { dayIn } from '../../conditions.ts'
import { plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { day, kind, lookUp, managers } from '../../definitions/kind.ts'
import { existing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'

/** A day of the month that lies so many months back, or ahead below zero. Day 0 is the last one of the month before. */
export const dayOfMonth = (ago: number, date = 1) => {
  const today = new Date()
  return new Date(Date.UTC(today.getUTCFullYear(), today.getUTCMonth() - ago, date)).toISOString().slice(0, 10)
}

const closeTypes = ['Manual', 'Automatic on Specific Day of Month', 'Automatic Days after Month End']
/** The latest months of the books, of which the last three are still open. */
const months = Array.from({ length: 15 }, (_, index) => 14 - index)
const openMonths = 3

/** The month that a day belongs to; none before the books begin. */
const monthOf = (date: string, { all }: Records): Row | undefined =>
  all('AccountingMonth')
    .filter(({ periodStartDate }) => String(periodStartDate) <= date)
    .toSorted((one, other) => String(one.periodStartDate).localeCompare(String(other.periodStartDate)))
    .at(-1)

export const isMonthOpen = (day: string, records: Records) => {
  const month = monthOf(day, records)
  return Boolean(month && !month.periodEndDate)
}

/** Nothing more is booked in a month that has been closed. */
export const requireOpenMonth = (date: unknown, { fleet: { records }, clock }: Call) => {
  const text = String(dayIn(date, clock))
  if (!isMonthOpen(text, records)) throw new Refusal(400, `The accounting month of ${text} is closed.`)
}

const closeMonth = (call: Call) => {
  const { periodEndDate } = asRecord(call.body)
  const { records } = call.fleet
  const { accountingMonthId, accountingMonthCloseTypeId, periodStartDate } = existing(
    'AccountingMonth',
    call.place.id,
    call,
  )
  const end = String(dayIn(periodEndDate, call.clock))
  if (end < String(periodStartDate)) throw new Refusal(400, { periodEndDate: ['Period End lies before its start.'] })
  const closed = update('AccountingMonth', accountingMonthId, { periodEndDate }, call)
  const latest = monthOf('9999', records)
  // After the latest month the books go on with a new one.
  if (latest === closed) {
    const start = new Date(String(periodStartDate))
    start.setUTCMonth(start.getUTCMonth() + 1)
    records.add('AccountingMonth', { accountingMonthCloseTypeId, periodStartDate: start.toISOString().slice(0, 10) })
  }
  return {}
}

/** The ledger, month by month. */
export const accountingMonths: Feature = {
  kinds: [
    kind('AccountingMonthCloseType', 'accounting', 'accountingMonthCloseTypes', { shownBy: ['monthCloseTypeName'] }),
    kind('AccountingMonth', 'accounting', 'accountingMonths', {
      entityId: 379,
      isNeverTemplated: true,
      may: { update: managers },
      fields: {
        periodStartDate: day('Period Start', { column: true }),
        periodEndDate: day('Period End'),
        gracePeriodEndDate: day('Grace Period End'),
        accountingMonthCloseTypeId: lookUp('Close Type', 'AccountingMonthCloseType', { column: true }),
      },
    }),
  ],
  cards: [
    plainCard('accounting-month-end', 'Accounting Month End', 'AccountingMonthEnd', {
      for: managers,
      section: 'admin',
      icon: 'chart',
    }),
  ],
  actions: { 'PUT accounting/accountingmonths/:id/closemonth': closeMonth },
  fill: ({ add }) => {
    const [manual] = closeTypes.map((monthCloseTypeName) => add('AccountingMonthCloseType', { monthCloseTypeName }))
    const { accountingMonthCloseTypeId } = manual
    for (const ago of months) {
      const periodEndDate = ago < openMonths ? null : dayOfMonth(ago - 1, 0)
      add('AccountingMonth', { periodStartDate: dayOfMonth(ago), periodEndDate, accountingMonthCloseTypeId })
    }
  },
}
