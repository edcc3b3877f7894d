// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { daysAgo } from '../../daysAgo.ts'
import type { Row } from '../../query.ts'
import { createService } from '../../service.ts'

let call: ReturnType<typeof callerOf>
// A new service for each test, so that nothing one test creates is seen by the next. The void
// matters: callerOf gives a function, and Vitest would take a function returned from this hook for
// a cleanup and call it.
beforeEach(() => void (call = callerOf(createService(), 'maya.okafor')))

/**
 * Turns each entry of the conditions into an equality filter. Without entries the list is not
 * narrowed, as the last test uses it.
 */
const list = async (path: string, conditions: object): Promise<Row[]> => {
  const filters = Object.entries(conditions).map(([field, value]) => ({ field, operator: 'eq', value }))
  return (await call('GET', path, { query: { filter: { filters } } })).data
}
const create = async (path: string, body: object): Promise<Row> => (await call('POST', `${path}/create`, { body })).data

/** An asset that nobody has planned anything for yet. */
const assetOf = async () => (await list('assets/assets', { primaryAssetIdentifier: '2205' }))[0].assetId

/**
 * Borrows the group and disposition of an interval that is there from the start. The type is
 * spread last and brings the block that says how the interval counts.
 */
const addInterval = async (type: object): Promise<Row> => {
  const [{ pmIntervalGroupId, dispositionId }] = await list('maintenance/pmintervals', { name: 'Oil Change' })
  const body = { name: 'Test', pmIntervalGroupId, dispositionId, ...type }
  return (await call('POST', 'maintenance/pmintervals/createwithintervaltype', { body })).data
}
const yearly = async (annualDueTypeName: string) => {
  const [{ annualDueTypeId }] = await list('maintenance/annualduetypes', { annualDueTypeName })
  return { pmIntervalTypeAnnual: { annualDueTypeId } }
}
/**
 * Takes the first association, which is enough because the tests that call this make a new
 * interval and tie it to one asset.
 */
const associationOf = async ({ pmIntervalId }: Row) =>
  (await list('maintenance/pmintervalassociations', { pmIntervalId }))[0]

/**
 * Completes the request with a time of its own, so a test can finish work in the past or in the
 * future.
 */
const finish = async ({ workRequestId }: Row, completedDateTime: string) => {
  const [{ dispositionId }] = await list('entities/dispositions', { dispositionName: 'Completed' })
  const body = { dispositionId, completedDateTime }
  await call('PUT', `maintenance/workrequests/${workRequestId}/update`, { body })
}

/** As the clock stands in Chicago, six hours behind. */
const evening = (day: string) => new Date(Date.parse(`${day}T20:00:00-06:00`)).toISOString()

// Work done shortly before a chosen day counts for that day: finished on 2026-11-20, the 5th of
// December 2026 is met and the next is in 2027. Finished on 2026-12-20, the 10th of January 2027
// is met, so 2028 follows. A chosen month is due on its last day, the 29th in February 2028, and a
// leap day falls back to the 28th in the year after.
it.each([
  ['Specific Day', { dueMonth: 12, dueDay: 5 }, '2027-01-02', '2027-12-05'],
  ['Specific Day', { dueMonth: 12, dueDay: 5 }, '2026-12-05', '2027-12-05'],
  ['Specific Day', { dueMonth: 12, dueDay: 5 }, '2026-11-20', '2027-12-05'],
  ['Specific Day', { dueMonth: 1, dueDay: 10 }, '2026-12-20', '2028-01-10'],
  ['Specific Month', { dueMonth: 2 }, '2027-03-04', '2028-02-29'],
  ['Month Last Completed', {}, '2026-12-31', '2027-12-31'],
  ['Day Last Completed', {}, '2026-12-31', '2027-12-31'],
  ['Day Last Completed', {}, '2028-02-29', '2029-02-28'],
])('is due again after a year: %s %o, finished in the evening of %s', async (type, chosen, finished, due) => {
  const assetId = await assetOf()
  const interval = await addInterval(await yearly(type))
  const { pmIntervalId } = interval
  // The starting completion lies before all the dates in the table, so finishing the request has
  // to move it on.
  const started = { assetId, pmIntervalId, initialLastCompletionDate: '2025-12-01', ...chosen }
  await create('maintenance/pmintervalassociations', started)

  const wanted = { assetId, pmIntervalId, priorityId: 1, description: 'Inspect', timeReported: '2026-10-01T12:00:00Z' }
  // Eight in the evening in Chicago is already the next day in UTC: 2026-12-31 becomes
  // 2027-01-01T02:00Z. The completion date must still be the 31st. The table has winter dates
  // only, so the fixed six hours hold.
  await finish(await create('maintenance/workrequests', wanted), evening(finished))
  expect(await associationOf(interval)).toMatchObject({ initialLastCompletionDate: finished, dueDate: due })
})

it('counts by what the meter shows, also with another device and after the interval has changed', async () => {
  const assetId = await assetOf()
  const [{ meterAssociationId }] = await list('assets/meterassociations', { assetId })
  const [{ measureId }] = await list('measures/measures', { measureName: 'Miles' })
  // The old device ends at 90,000 and the new one begins at 100, so both numbers stand for the
  // same distance driven.
  const change = { meterAssociationId, finalMeterReading: 90_000, newMeterReading: 100 }
  const changedDateTime = new Date().toISOString()
  await call('POST', 'assets/physicalmeters/changephysicalmeter', { body: { ...change, changedDateTime } })

  // Builds the block for an interval by meter; the second argument adds fields such as the key of
  // a block that exists already.
  const every = (interval: number, more: object = {}) => ({ pmIntervalTypeStandard: { interval, measureId, ...more } })
  const interval = await addInterval(every(5_000, { criticalFixed: 100 }))
  const done = { initialLastCompletionDate: changedDateTime, initialLastCompletionValue: 100 }
  const { pmIntervalId, pmIntervalTypeStandardId } = interval
  const started = { assetId, pmIntervalId, meterAssociationId, ...done }
  const { pmIntervalAssociationId } = await create('maintenance/pmintervalassociations', started)
  // Last done at 100, every 5,000: due at 5,100.
  expect(await associationOf(interval)).toMatchObject({ intervalDueValue: 5_100 })
  const [{ pmId }] = await list('maintenance/pms', { name: 'Truck Service' })
  await create('maintenance/assetpmassignments', { assetId, pmId })
  const states = await list('maintenance/assetpmcheckpoints', { assetId, 'checkpoint.pmCheckpointTypeName': 'NotDue' })
  expect(states).toHaveLength(1)

  // The key of the existing type block goes along, so that this changes the interval instead of
  // describing a new one.
  const body = { ...interval, ...every(7_500, { pmIntervalTypeStandardId }) }
  await call('PUT', 'maintenance/pmintervals/updatewithintervaltype', { body })
  // The association was not touched, yet its due value follows the interval: 100 + 7,500 = 7,600.
  expect(await associationOf(interval)).toMatchObject({ intervalDueValue: 7_600 })

  // The old device showed it.
  const before = { initialLastCompletionDate: daysAgo(10), initialLastCompletionValue: 89_000 }
  await call('PUT', `maintenance/pmintervalassociations/${pmIntervalAssociationId}/update`, { body: before })
  // 89,000 was 1,000 before the old device ended, which is 100 - 1,000 = -900 on the new one. From
  // there 7,500 more make 6,600.
  expect(await associationOf(interval)).toMatchObject({ intervalDueValue: 6_600 })
})

it('counts on from the newest service, at the reading that was taken for it', async () => {
  const [service] = await list('maintenance/workrequests', { workRequestName: 'WR-1046' })
  const { assetId, pmIntervalId, workOrderId } = service
  const [{ meterAssociationId }] = await list('assets/meterassociations', { assetId })
  const read = (reading: number, readingTime: string, more: object = {}) =>
    create('assets/meterreadings', { meterAssociationId, reading, readingTime, ...more })
  // Of the three readings this one fits the service: it carries the work order and was taken when
  // the service was finished. The next has no order, and the last has the order but came two days
  // later.
  await read(125_000, daysAgo(2), { workOrderId })
  await read(125_500, daysAgo(2, 16))
  await read(126_500, daysAgo(0), { workOrderId })

  const older = { assetId, pmIntervalId, priorityId: 1, description: 'Inspect', timeReported: daysAgo(70) }
  await finish(service, daysAgo(2))
  // Entered after the newer service but finished 60 days ago, so it must not set the count back.
  await finish(await create('maintenance/workrequests', older), daysAgo(60))
  const [association] = await list('maintenance/pmintervalassociations', { assetId, pmIntervalId })
  // The interval adds 15,000 to the reading of 125,000. Had the count used 125,500 or 126,500,
  // both values would differ.
  expect(association).toMatchObject({ initialLastCompletionValue: 125_000, intervalDueValue: 140_000 })
})

it('refuses to follow a PM twice, and an exclusion that ends before it begins', async () => {
  const [{ pmId }] = await list('maintenance/pms', { name: 'Truck Service' })
  const follow = async (assetId: unknown) =>
    (await call('POST', 'maintenance/assetpmassignments/create', { body: { assetId, pmId } })).status
  const assetId = await assetOf()
  // The calls in the array run one after the other, so the first is accepted and the second meets
  // the assignment it made.
  expect([await follow(assetId), await follow(assetId)]).toEqual([200, 400])

  const [{ pmFlexDaysExclusionId, startDate, endTime }] = await list('maintenance/pmflexdaysexclusions', {})
  const exclude = async (body: object) =>
    (await call('PUT', `maintenance/pmflexdaysexclusions/${pmFlexDaysExclusionId}/update`, { body })).status
  // With both dates swapped the end lies before the beginning, which is refused. The second call
  // sets the end to the beginning, and an exclusion that starts and ends at the same point is
  // allowed.
  expect([await exclude({ startDate: endTime, endTime: startDate }), await exclude({ endTime: startDate })]).toEqual([
    400, 200,
  ])
})
