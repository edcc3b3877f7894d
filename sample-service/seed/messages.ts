/*
 * Seeds the inbox of the first five users with a short conversation and with news about one
 * connected set of records. It picks a task assigned to the second user and climbs from there to
 * its work request, work order and asset, so that all the news concerns the same job. One helper
 * sends free text, the other words news about a record and passes it to the first. People, tasks
 * and assets have to be added before this runs.
 */
import { dispositionId } from '../dispositions.ts'
import { aboutRecord, newsOf, send } from '../messages.ts'
import type { Row } from '../query.ts'
import type { Records } from '../records.ts'
import { daysAgo } from './time.ts'

/** What people wrote to each other and were told about records: some of it read, and the latest still waiting. */
export const fillMessages = (records: Records) => {
  const { all, find, kindNamed } = records
  // Taken by position, so the names hold only while fillPeople adds its accounts in this order.
  const [dana, theo, maya, piotr, alice] = all('User').map(({ personId }) => personId)

  const inProgress = dispositionId(records, 'Task', 'In Progress')
  const task = all('PersonsTasks')
    .filter(({ personId }) => personId === theo)
    .map(({ taskId }) => find('Task', taskId))
    .findLast((one) => one?.dispositionId === inProgress)
  const request = find('WorkRequest', task?.workRequestId)
  const order = find('WorkOrder', request?.workOrderId)
  const asset = find('Asset', request?.assetId)
  const vehicle = asset?.primaryAssetIdentifier

  const write = (from: unknown, to: unknown[], days: number, title: string, message: string, about?: Row) => {
    // Each one an hour after the one before.
    const sent = daysAgo(days, 9 + all('NotificationMessage').length)
    // Messages older than two days count as read a day after they were sent: one from 3 days ago
    // was read 2 days ago, while yesterday's keep null.
    send(records, { title, message, sent, sentFromPersonId: from, ...about }, to, days > 2 ? daysAgo(days - 1) : null)
  }
  const tell = (name: string, record: Row = {}, from: unknown, to: unknown[], days: number, told: string) => {
    const kind = kindNamed(name)
    const news = newsOf(kind, record, told)
    write(from, to, days, news, `${news}.`, aboutRecord(kind, record))
  }

  write(theo, [dana, maya], 6, 'Tires have arrived', 'We can fit them this week. Which day suits you?')
  write(dana, [theo], 5, 'Tires', 'Thursday, please. I will bring it to the workshop.')
  write(alice, [theo, maya, piotr], 4, 'New scanners', 'They are in the parts store. Please try them this week.')
  tell('Asset', asset, alice, [maya], 3, 'was updated')
  write(
    maya,
    [dana, theo, piotr, alice],
    1,
    'Yard closed on Saturday',
    'The Harbor Street Yard is being resurfaced. Please park at the North Depot.',
  )
  tell('WorkOrder', order, maya, [theo, alice], 1, 'is now In Progress')
  tell('Task', task, maya, [theo, piotr], 1, 'was updated')
  tell('WorkRequest', request, theo, [dana, maya], 1, 'is now In Progress')
  write(theo, [maya, piotr], 1, `Parts for ${vehicle}`, 'The last ones went into it today. Can we order more?')
}
