/*
 * Checks what readMeterQuestion proposes for a meter with a last reading, without one and after a
 * failed save. The mocked lists are looked up by resource name in stored, which each test fills
 * before it asks, so leaving a resource out means that the service finds nothing there.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useUser } from '../../core/stores/user'
import { readMeterQuestion } from './meterQuestion'

const meterAssociation = { meter: { meterName: 'Odometer', meterMethodId: 1 } }
const physicalMeter = { physicalMeterId: 6, meterAssociationId: 8, meterAssociation }
const last = { meterReadingId: 4, reading: 120, personId: 1, workOrderId: 2, suspect: false }
const request = { assetId: 3, pmInterval: { pmIntervalTypeStandard: { measureId: 5 } } }
/**
 * What the order and the user at hand put over both readings: order 9 and person 7 replace the 2
 * and 1 of the last reading.
 */
const taken = { meterAssociationId: 8, meterMethodId: 1, workOrderId: 9, personId: 7 }

let stored: Record<string, object[]>
beforeEach(() => {
  setActivePinia(createPinia())
  useUser().data = { personId: 7 }
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => answer(stored[resource] ?? []))
  vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer({ meterReadingId: 0, editMetadata: [] }))
})

it('offers the last reading to keep, and its figure for a new one', async () => {
  stored = { meterreadings: [{ ...last, physicalMeter, editMetadata: [] }] }
  // The strict comparison also fails on a key that is present but undefined, so editMetadata has
  // to be deleted from both readings. The last reading belongs to order 2 and not 9, hence
  // isForOrder is false.
  expect(await readMeterQuestion(request, 9)).toStrictEqual({
    meterName: 'Odometer',
    currentReading: { ...last, ...taken },
    newReading: { meterReadingId: 0, ...taken, physicalMeterId: 6, reading: 120, suspect: false },
    isForOrder: false,
  })
})

it('proposes what was typed before a save that has failed, but not for the device of a colleague', async () => {
  stored = { meterreadings: [{ ...last, physicalMeter }] }
  const typed = { meterReadingId: 0, physicalMeterId: 6, reading: 130 }
  const readingFor = async (entered: object) => (await readMeterQuestion(request, 9, entered)).newReading.reading
  // The typed 130 has key 0 and belongs to device 6, so it replaces the proposed 120. For device 5
  // it is dropped and 120 stays.
  expect(await readingFor(typed)).toBe(130)
  expect(await readingFor({ ...typed, physicalMeterId: 5 })).toBe(120)
})

it('asks for the first reading of a meter, and says so when the asset has none', async () => {
  // No readings are listed, so the question falls back to the list of meters and proposes a
  // reading of null.
  stored = { physicalmeters: [physicalMeter] }
  const { currentReading, newReading } = await readMeterQuestion(request, 9)
  expect(currentReading).toBeUndefined()
  expect(newReading).toMatchObject({ ...taken, physicalMeterId: 6, reading: null })

  // With neither readings nor meters there is nothing to ask about, and the promise is rejected.
  stored = {}
  await expect(readMeterQuestion(request)).rejects.toThrow('its Asset has no Meter for it')
})
