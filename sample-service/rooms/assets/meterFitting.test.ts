// @vitest-environment node
import { expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

// The first reading goes in as 110 and is corrected to 100, so the totals also prove the
// correction. The odometer ends its old device at 150, and the new one goes from 5 to 20, which
// adds 15 and gives 165. The incremental meter adds every entry: 100 + 130 + 150 + 5 + 20 = 405.
it.each([
  // The new device begins at 5, which only an incremental meter adds.
  ['Odometer', 1, [100, 130, 150], [100, 130, 150, 150, 165]],
  ['Lift Cycles', 3, [100, 130, 150], [100, 230, 380, 385, 405]],
])('goes on counting the life of a meter with another device: %s', async (_, meterId, readings, totals) => {
  const call = callerOf(createService(), 'maya.okafor')
  const [first, second, final] = readings
  const at = (day: number) => `2026-03-0${day}T08:00:00.000Z`
  const fitted = await call('POST', 'assets/meterassociations/addmetertoasset', {
    body: {
      meterAssociation: { assetId: 26, meterId },
      meterReading: { reading: first + 10, readingTime: at(1) },
      offset: 0,
    },
  })
  const { meterAssociationId } = fitted.data
  const read = (reading: number, day: number) =>
    call('POST', 'assets/meterreadings/createmeterreading', {
      body: { meterAssociationId, reading, readingTime: at(day) },
    })
  await read(second, 2)
  const query = {
    filter: { filters: [{ field: 'meterAssociationId', operator: 'eq', value: meterAssociationId }] },
    orderBy: [{ field: 'meterReadingId', dir: 'asc' }],
  }
  const stored = async (): Promise<{ meterReadingId: number; lifeTotal: number }[]> =>
    (await call('GET', 'assets/meterreadings', { query })).data
  const [{ meterReadingId }] = await stored()
  // The second reading is already stored here, so for the incremental meter its total must fall
  // too, from 240 to 230.
  await call('PUT', `assets/meterreadings/${meterReadingId}/update`, { body: { reading: first } })

  const change = { meterAssociationId, finalMeterReading: final, newMeterReading: 5, changedDateTime: at(3) }
  const path = 'assets/physicalmeters/changephysicalmeter'
  // The refused change must leave no reading behind: a stray one would show as a sixth total in
  // the last check.
  expect((await call('POST', path, { body: { ...change, newMeterReading: null } })).status).toBe(400)
  expect((await call('POST', path, { body: change })).status).toBe(200)
  await read(20, 4)
  expect((await stored()).map(({ lifeTotal }) => lifeTotal)).toEqual(totals)
})
