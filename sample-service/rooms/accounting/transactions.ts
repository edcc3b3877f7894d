/*
 * Keeps the books: a header for each transaction and, for each cost in it, a credit and a debit
 * line that add up to 0. `bookCosts` compares what closed work and moved purchases cost now with
 * what stands booked, has `enter` write what is new and `takeBack` undo what no longer holds. Here
 * it runs whenever the lines are listed, and once at the end of the filling. `bookedAs` and
 * `bookedCosts` on the header are its memory from one run to the next. Managers can correct a
 * transaction while its month is open.
 */
import { asRecord, type Call } from '../../call.ts'
import { type Clock, compare, createClock, dayIn } from '../../conditions.ts'
import { listCard, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { day, instant, kind, lowerFirst, managers, money, number, referTo, text } from '../../definitions/kind.ts'
import { answer, existing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { salesTax, usedParts } from '../inventory/partUsage.ts'
import { movesOfPurchases } from '../inventory/purchasing/movements.ts'
import { dayOfMonth, isMonthOpen, requireOpenMonth } from './accountingMonths.ts'
import { hourlyRate } from './figures.ts'
import { laborWithCost, nameOf, orderOf, stateOf } from './workCosts.ts'

/** What is booked: on which accounts, and the kind of record that tells more of it. */
const costTypes = {
  'Direct Labor': { id: 1, debit: '5200-310', credit: '2200-000', behind: 'DirectLabor', path: 'directlaborinfo' },
  'Part Usage': { id: 3, debit: '5100-310', credit: '1400-000', behind: 'PartUsage', path: 'partusageinfo' },
  'Received Part': { id: 4, debit: '1400-000', credit: '2000-000', behind: 'ReceivedPart', path: 'receivedpartinfo' },
  'Returned Part': { id: 5, debit: '2000-000', credit: '1400-000', behind: 'ReturnedPart', path: 'returnedpartinfo' },
  'Recurring Cost': { id: 2, debit: '5300-310', credit: '2000-000', behind: undefined, path: undefined },
}
type CostType = keyof typeof costTypes
/**
 * 'DirectLabor' becomes FinancialTransactionDirectLaborDetail. `enter`, `readBehind` and the
 * definitions of the kinds all take the name from here, so they agree on it.
 */
const kindBehind = (name: string) => `FinancialTransaction${name}Detail`
const keyBehind = (name: string) => lowerFirst(`${kindBehind(name)}Id`)

/**
 * A cost on its way into the books. `source` is spread over the header, so its keys become fields
 * there, and `date` may still be moved by `bookCosts`.
 */
interface Entry {
  type: CostType
  date: unknown
  siteId: unknown
  /** By name: each makes a pair of lines. */
  costs: Record<string, unknown>
  /** What tells more of the cost. */
  behind?: Row
  /** What leads from the booking to the work that it was for. */
  source?: Row
}

/** Books one cost, with what comes on top of it. */
export const enter = ({ add }: Records, { type, date, siteId, costs, behind, source }: Entry) => {
  const { id, debit, credit, behind: kindName } = costTypes[type]
  // The record that tells more comes first, since the header needs its id. A recurring cost has
  // none and leaves `behindId` undefined.
  const behindId = kindName && add(kindBehind(kindName), { ...behind })[keyBehind(kindName)]
  const header = add('FinancialTransactionHeader', { transactionDate: date, behindId, ...source })
  // A cost of 0 or null makes no lines, so work without a fee shows none. The header is written
  // all the same.
  for (const [detailName, cost] of Object.entries(costs).filter(([, cost]) => cost)) {
    // Place 0 is the credit, with a negative amount, place 1 the debit. A part for 8.40 puts −8.40
    // on 1400-000 and 8.40 on 5100-310.
    for (const [place, amount] of [-Number(cost), Number(cost)].entries()) {
      add('FinancialTransactionDetail', {
        financialTransactionHeaderId: header.financialTransactionHeaderId,
        financialTransactionDetailTypeId: place + 1,
        financialTransactionDetailCostTypeId: id,
        detailName,
        detailDate: date,
        transactionCurrencyValue: amount,
        siteCurrencyValue: amount,
        glCode: place ? debit : credit,
        siteId,
        siteCurrencyId: 1,
      })
    }
  }
  return { header, debit, credit }
}

/** Takes a transaction back, on the accounts and with the amounts that it has by now. */
const takeBack = ({ all, add }: Records, { financialTransactionHeaderId: id, ...booked }: Row, date: unknown) => {
  const lines = all('FinancialTransactionDetail').filter((line) => line.financialTransactionHeaderId === id)
  // The copy keeps what leads to the work, so a filter by order finds both transactions and they
  // cancel out. `isFormer` is reset, as the opposite is booked now, even if the first booking
  // dates from the filling.
  const opposed = { ...booked, transactionDate: date, isFormer: false }
  const { financialTransactionHeaderId } = add('FinancialTransactionHeader', opposed)
  for (const line of lines) {
    // Credit stays credit and debit stays debit, only the signs turn: a debit of 8.40 gets one of
    // −8.40 beside it.
    const amount = -Number(line.transactionCurrencyValue)
    const amounts = { transactionCurrencyValue: amount, siteCurrencyValue: amount }
    const opposite: Row = { ...line, financialTransactionHeaderId, detailDate: date, ...amounts }
    // The id belongs to the line that was copied; the opposite is a line of its own.
    delete opposite.financialTransactionDetailId
    add('FinancialTransactionDetail', opposite)
  }
}

/**
 * Takes the names as they are when the cost is booked, so the books don't follow a part that is
 * renamed later. A part that isn't found leaves its fields undefined.
 */
const partBehind = (records: Records, { partId, partStoreId, quantity, unitCost }: Row) => {
  const part = records.find('Part', partId)
  const storeroom = nameOf(records, 'PartStore', partStoreId, 'name')
  return { part: part?.manufacturerIdentifier, description: part?.description, storeroom, quantity, unitCost }
}

const isClosed = (records: Records, workOrderId: unknown) =>
  stateOf(records, records.find('WorkOrder', workOrderId)).status === 'Closed'

/** The work of closed internal orders, each piece with the name and the costs under which it stands in the books. */
const finishedWork = (records: Records) => {
  // Goes into the header in the shape of the path by which lines are filtered, such as
  // timeSegment.task.workRequest.workOrderId. So a booking can be found by its order even after
  // the piece of work is gone.
  const taskWithOrder = (taskId: unknown) => ({
    taskId,
    workRequest: { workOrderId: orderOf(records, taskId)?.workOrderId },
  })
  // Each key in `costs` names a pair of lines. The keys and their order are also part of
  // `bookedCosts`, so changing them has booked work of closed orders taken back and booked anew.
  const parts = usedParts(records).map((usage) => ({
    taskId: usage.taskId,
    piece: `Part ${usage.taskPartUsageId}`,
    type: 'Part Usage' as const,
    date: usage.detailDate,
    costs: {
      'Part Usage': inCents(Number(usage.quantity) * Number(usage.unitCost)),
      'Tax: Sales Tax': usage.totalTaxes,
      'Fee: "Disposal"': usage.totalFees,
    },
    behind: partBehind(records, usage),
    source: {
      inventoryTransactionDetail: {
        inventoryTransactionHeader: { taskPartUsage: { task: taskWithOrder(usage.taskId) } },
      },
    },
  }))
  const labor = laborWithCost(records).map((work) => ({
    taskId: work.taskId,
    piece: `Labor ${work.timeSegmentId}`,
    type: 'Direct Labor' as const,
    date: work.endTime,
    costs: { 'Direct Labor': work.total, 'Fee: "Shop Supplies"': work.feeCost },
    behind: {
      employee: `${work.firstName} ${work.lastName}`,
      startTime: work.startTime,
      endTime: work.endTime,
      rate: work.rate,
    },
    source: { timeSegment: { task: taskWithOrder(work.taskId) } },
  }))
  return [...parts, ...labor].flatMap(({ taskId, piece, ...work }) => {
    const order = orderOf(records, taskId)
    const isInternal = nameOf(records, 'WorkOrderType', order?.workOrderTypeId, 'name') === 'Internal'
    // Work without an order, or of an order that isn't internal or isn't closed, yields an empty
    // list, which `flatMap` drops.
    if (!order || !isInternal || !isClosed(records, order.workOrderId)) return []
    const { workOrderId, siteId } = order
    // `bookedAs` tells which piece a header stands for, `bookedCosts` at what cost. The latter
    // holds the costs as reckoned, not the lines, so a correction by hand doesn't make the piece
    // look changed.
    const booking = {
      taskId,
      workOrderId,
      bookedAs: `${piece} of ${workOrderId}`,
      bookedCosts: JSON.stringify(work.costs),
    }
    return { ...work, siteId, source: { ...work.source, ...booking } }
  })
}

/** What was bought and has come into a storeroom, or has left it again. */
const movedPurchases = (records: Records) =>
  movesOfPurchases(records).flatMap(({ type: move, header, lines, idOf }) => {
    const { transactionDate: date, partStoreId } = header
    const siteId = nameOf(records, 'PartStore', partStoreId, 'siteId')
    const type: CostType = move === 'Receipt' ? 'Received Part' : 'Returned Part'
    return lines.map((line) => {
      const costs = { [type]: inCents(Number(line.quantity) * Number(line.price)) }
      const behind = partBehind(records, { ...line, partStoreId, unitCost: line.price })
      // The storeroom counts, too: a purchase that goes to another one is booked anew even at the
      // same cost, as its site may differ.
      const bookedCosts = JSON.stringify([partStoreId, costs])
      // Only purchases carry a `bookedDate`, so a changed date alone has them booked anew, while
      // work is compared by its costs.
      const source = { bookedAs: `Purchase ${idOf(line)}`, bookedCosts, bookedDate: date }
      return { type, date, siteId, costs, behind, source }
    })
  })

/**
 * Work is booked once its order is closed, whichever way that has happened, and purchases once they have moved stock. What
 * costs something else by then, at a later closing or after a purchase was changed, is taken back and booked anew, and what
 * has gone back is taken back.
 */
export const bookCosts = ({ fleet: { records }, clock }: { fleet: { records: Records }; clock: Clock }) => {
  const today = String(dayIn(clock.now.toISOString(), clock))
  /** Work has changed since, but a purchase was written down wrongly: that is put right where its month is still open. */
  const dayOfChange = (date: unknown, { workOrderId }: Row) => {
    const day = String(dayIn(date, clock))
    return !workOrderId && isMonthOpen(day, records) ? day : today
  }
  const costs: Entry[] = [...finishedWork(records), ...movedPurchases(records)]
  // The map holds the entries themselves, so a date that the loop below sets is the one booked at
  // the end. `bookedAs` has to be unique, or one cost would replace another.
  const unbooked = new Map(costs.map((cost) => [cost.source?.bookedAs, cost]))
  // A list of its own, so the headers that `takeBack` adds aren't walked through. Recurring costs
  // have no `bookedAs` and stay out of the comparison.
  const booked = records.all('FinancialTransactionHeader').filter(({ bookedAs }) => bookedAs)
  // The bookings of a reopened order stay as they are until it is closed again. `finishedWork`
  // leaves it out as well, so nothing new is booked for it in the meantime.
  for (const header of booked.filter(({ workOrderId }) => !workOrderId || isClosed(records, workOrderId))) {
    const cost = unbooked.get(header.bookedAs)
    const isOnTime = compare(cost?.source?.bookedDate, header.bookedDate, clock) === 0
    // Unchanged, so it is struck off. What is still in the map after the loop gets booked.
    if (cost?.source?.bookedCosts === header.bookedCosts && isOnTime) {
      unbooked.delete(header.bookedAs)
      continue
    }
    // Has to come before `takeBack`, which copies the header: with the name left on it, the copy
    // would pass for a booking of the same piece on the next run. The old header is out of the
    // comparison from now on, too.
    header.bookedAs = null
    takeBack(records, header, dayOfChange(header.transactionDate, header))
    // Work is booked anew on the day of the change. Half an hour turned into 1.5 hours takes back
    // 43.78 and books 131.33, so today gets the 87.55 between them and the old day keeps its
    // amount. If there is no cost, the piece is gone and taking back was all.
    if (cost) cost.date = dayOfChange(cost.date ?? today, header)
  }
  for (const cost of unbooked.values()) {
    const day = String(dayIn(cost.date ?? today, clock))
    // A month that has been closed changes no more. What the fleet begins with was booked in its time.
    enter(records, { ...cost, date: !booked.length || isMonthOpen(day, records) ? day : today })
  }
}

const listLines = (call: Call) => {
  // Booking goes first, or an order closed a moment ago would be missing from the list. So this
  // reading also writes.
  bookCosts(call)
  return list('FinancialTransactionDetail', call)
}

const byHeader = (call: Call) => {
  const header = existing('FinancialTransactionHeader', call.place.id, call)
  return { financialTransactionHeader: answer('FinancialTransactionHeader', header, call) }
}

/** Corrects both lines of a cost, and the date of the whole transaction. */
const correct = (call: Call) => {
  const sent = asRecord(call.body)
  const header = existing('FinancialTransactionHeader', call.place.id, call)
  const lines = ['Debit', 'Credit'].map((type) => {
    const line = existing('FinancialTransactionDetail', sent[`${type}FinancialTransactionDetailId`], call)
    // The ids of the lines come with the body, that of the header with the path, so nothing but
    // this check ties them together.
    if (line.financialTransactionHeaderId !== header.financialTransactionHeaderId)
      throw new Refusal(400, 'The lines belong to another transaction.')
    // The one amount sent is that of the credit line, which is negative in the books: −8.40 stays
    // as it is there and becomes 8.40 on the debit line.
    return { line, glCode: sent[`${type}GlCode`], sign: type === 'Debit' ? -1 : 1 }
  })
  // The month that the transaction leaves and those it goes to must all be open. This comes before
  // the first update, so a closed month leaves everything as it was.
  for (const date of [header.transactionDate, sent.TransactionDate, sent.DetailDate]) requireOpenMonth(date, call)
  update(
    'FinancialTransactionHeader',
    header.financialTransactionHeaderId,
    { transactionDate: sent.TransactionDate },
    call,
  )
  for (const { line, glCode, sign } of lines) {
    const amount = sign * Number(sent.CreditTransactionCurrencyValue)
    const change = { detailDate: sent.DetailDate, glCode, transactionCurrencyValue: amount, siteCurrencyValue: amount }
    update('FinancialTransactionDetail', line.financialTransactionDetailId, change, call)
  }
  return {}
}

const readBehind = (name: string) => (call: Call) => {
  const { find } = call.fleet.records
  // The id is that of a line, which leads to the header, whose `behindId` leads to the record. If
  // none is found, the answer is an empty object.
  const line = find('FinancialTransactionDetail', call.place.id)
  const header = find('FinancialTransactionHeader', line?.financialTransactionHeaderId)
  return find(kindBehind(name), header?.behindId) ?? {}
}

/**
 * The names have to match the keys that `partBehind` returns.
 */
const partFields = {
  part: text('Part'),
  description: text('Description'),
  storeroom: text('Storeroom'),
  quantity: number('Quantity'),
  unitCost: money('Cost Each'),
}
/**
 * The names have to match what `finishedWork` and `fillMonths` put behind labor.
 */
const laborFields = {
  employee: text('Employee'),
  startTime: instant('Started'),
  endTime: instant('Finished'),
  rate: money('Hourly Rate'),
}
/**
 * Leaves out the recurring cost, which has nothing behind it. Both the kinds and the routes below
 * are made from this list.
 */
const behindKinds = Object.values(costTypes).flatMap(({ behind, path }) => (behind ? { behind, path } : []))

/** Whatever the month, there is something to correct, and something that is over. */
const fillMonths = (records: Records) => {
  const { all } = records
  const [part] = all('Part')
  const [{ siteId }] = all('Site')
  const partStoreId = all('PartStore').find((store) => store.siteId === siteId)?.partStoreId
  const today = new Date().getUTCDate()
  for (const ago of [12, 1, 0]) {
    // The 12th in past months and today in the current one, so nothing is dated ahead.
    const date = dayOfMonth(ago, ago ? 12 : today)
    const startTime = `${date}T13:00:00.000Z`
    const behind = { employee: 'Theo Lindqvist', startTime, endTime: `${date}T15:00:00.000Z`, rate: hourlyRate }
    // Without a `source` these headers have no `bookedAs`, so `bookCosts` neither compares them
    // nor takes them back. Two hours are charged, as the times above say.
    enter(records, { type: 'Direct Labor', date, siteId, costs: { 'Direct Labor': 2 * hourlyRate }, behind })
    for (const type of ['Received Part', 'Returned Part', 'Part Usage'] as const) {
      const moved = { partId: part.partId, partStoreId, quantity: 4, unitCost: part.listPrice }
      const price = inCents(4 * Number(part.listPrice))
      const costs = { [type]: price, 'Tax: Sales Tax': inCents(price * salesTax) }
      enter(records, { type, date, siteId, costs, behind: partBehind(records, moved) })
    }
  }
}

/** The books: each cost twice, where the money came from and what it was spent on. */
export const transactions: Feature = {
  kinds: [
    kind('FinancialTransactionDetailType', 'accounting', 'financialTransactionDetailTypes', { shownBy: ['name'] }),
    kind('FinancialTransactionDetailCostType', 'accounting', 'financialTransactionDetailCostTypes', {
      shownBy: ['name'],
    }),
    kind('FinancialTransactionHeader', 'accounting', 'financialTransactionHeaders', {
      may: { update: managers },
      fields: { transactionDate: day('Transaction Date', { required: true }) },
    }),
    kind('FinancialTransactionDetail', 'accounting', 'financialTransactionDetails', {
      title: 'Transaction',
      entityId: 380,
      isNeverTemplated: true,
      shownBy: ['detailName'],
      may: { update: managers },
      references: {
        ...referTo(
          'FinancialTransactionHeader',
          'FinancialTransactionDetailType',
          'FinancialTransactionDetailCostType',
          'Site',
        ),
        siteCurrencyId: 'CustomerCurrency',
      },
      fields: {
        detailName: text('Name', { column: true }),
        detailDate: day('Date', { required: true }),
        transactionCurrencyValue: money('Amount', { column: true }),
        glCode: text('GL Code', { required: true, column: true }),
      },
      columns: {
        'financialTransactionDetailType.name': text('Type'),
        'financialTransactionHeader.transactionDate': day('Transaction Date'),
        'site.name': text('Site'),
      },
    }),
    ...behindKinds.map(({ behind }) =>
      kind(kindBehind(behind), 'accounting', `financialTransaction${behind}Details`, {
        fields: behind === 'DirectLabor' ? laborFields : partFields,
      }),
    ),
  ],
  cards: [
    listCard({
      name: 'financial-transactions-list',
      title: 'Transactions',
      for: managers,
      section: 'admin',
      icon: 'chart',
      lists: 'FinancialTransactionDetail',
      details: 'financial-transaction-details',
      canAdd: false,
      rows: [
        ['detailName', 'transactionCurrencyValue'],
        ['financialTransactionDetailType.name', 'glCode'],
        ['financialTransactionHeader.transactionDate', 'site.name'],
      ],
      orderBy: 'financialTransactionHeader.transactionDate',
      dir: 'desc',
    }),
    plainCard('financial-transaction-details', 'Transaction', 'FinancialTransactionDetails', { for: managers }),
  ],
  actions: {
    'GET accounting/financialtransactiondetails': listLines,
    'GET accounting/financialtransactions/getbyheader/:id': byHeader,
    'PUT accounting/financialtransactions/:id': correct,
    ...Object.fromEntries(
      behindKinds.map(({ behind, path }) => [
        `GET accounting/financialtransactiondetails/${path}/:id`,
        readBehind(behind),
      ]),
    ),
  },
  fill: (records) => {
    // The order matters: `enter` writes 1 for a credit and 2 for a debit.
    for (const name of ['Credit', 'Debit']) records.add('FinancialTransactionDetailType', { name })
    // The ids are given outright, as the table doesn't follow their order: Part Usage stands
    // second and has 3.
    for (const [name, { id }] of Object.entries(costTypes)) {
      records.add('FinancialTransactionDetailCostType', { financialTransactionDetailCostTypeId: id, name })
    }
  },
  fillLast: (records) => {
    // These headers have no `bookedAs`, so `bookCosts` still finds nothing booked and keeps the
    // original dates, even in closed months.
    fillMonths(records)
    // The costs of assets are made up until now: what is booked from here on counts on top of them.
    bookCosts({ fleet: { records }, clock: createClock('UTC') })
    // Comes last, so that the mark reaches the headers of both steps above.
    for (const header of records.all('FinancialTransactionHeader')) header.isFormer = true
  },
}
