/*
 * Covers the panel that shows the current reading of each meter on an asset or work order and
 * takes new ones. The shared variables play the state of the service: which meters are fitted,
 * what was read last, and whether it can be reached. Stubs consult them on every call, so a test
 * changes them to imitate storing, failing or fitting a meter. The helpers find a meter by its
 * name and type into its own section, and the last test covers the short list for a work history.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import { toasts } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import MeterReadings from './MeterReadings.vue'
import WorkHistoryMeterReadings from './WorkHistoryMeterReadings.vue'

/**
 * The key of the meter is that of its association plus 10, here 11 and 12, so mixing the two up
 * finds nothing.
 */
const fitted = (meterAssociationId: number, meterName: string, meterMethodId = 1) => {
  const meterTypeMeasure = { measure: { measureName: 'Miles' } }
  const meter = { meterName, meterMethodId, meterTypeMeasure }
  return { meterAssociationId, assetId: 7, meterId: meterAssociationId + 10, meter }
}
const odometer = fitted(1, 'Odometer')
/**
 * Another method than that of the odometer, which changes the wording of its field from reading to
 * value.
 */
const lifts = fitted(2, 'Lift Cycles', 2)
const read = { meterReadingId: 5, reading: 900, readingTime: '2026-03-05T08:00', lifeTotal: 1900, suspect: false }

/**
 * Set again before each test, as some tests empty it.
 */
let associations: DataRecord[]
/** Of the odometer; nobody has read the other one. */
let current: DataRecord | undefined
let isOffline: boolean

const entity = { entityId: 1, service: 'assets', resource: '', friendlyName: '', primaryKey: '' }

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  associations = [lifts, odometer]
  // Leads back to the association by way of the physical meter, the same path that the searches
  // filter on.
  current = { ...read, physicalMeter: { meterAssociation: odometer } }
  isOffline = false
  vi.stubGlobal('navigator', {
    geolocation: {
      // Answers at once with a fixed position, which is expected again in the request that stores
      // a reading.
      getCurrentPosition: (take: (position: object) => void) => take({ coords: { latitude: 46.8, longitude: -92.1 } }),
    },
  })
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource, query) => {
    if (isOffline) throw new Error('Offline')
    if (resource === 'meterassociations') return answer(associations)
    // Only a search for the value 11 finds the reading, so the lifts stay unread. Other
    // conditions, such as the work order, are not applied here.
    return answer(current && JSON.stringify(query).includes(`"value":${odometer.meterId}`) ? [current] : [])
  })
  // What a new reading starts from; its suspect is null, yet false is expected to be sent.
  const blank = { meterReadingId: 0, physicalMeterId: null, suspect: null, editMetadata: [] }
  vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer(blank))
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(
    answer([{ ...entity, resource: 'meterreadings', entityName: 'Vantrel.MeterReading' }]),
  )
})

async function open(item: DataRecord = { assetId: 7 }, view = {}) {
  const panel = mount(MeterReadings, { props: { item, view, title: 'Meter Readings' } })
  await flushPromises()
  // Looked up on each use, so that it gives the section as it stands after the latest render.
  const section = (meterName: string) => panel.get(`[aria-label="${meterName}"]`)
  const addButton = (meterName: string) => section(meterName).get('button[type=submit]')
  const enterReading = (meterName: string, reading: string) => section(meterName).get('input').setValue(reading)
  // The second input of a section is the time, the first is the reading.
  const enterTime = (meterName: string) => section(meterName).findAll('input')[1].setValue('2026-03-06T08:00')
  return { panel, section, addButton, enterReading, enterTime }
}

/**
 * Puts an update of an association into the store, as another card would after saving one. The
 * panel is expected to read its meters again on that.
 */
async function announceMeter() {
  const { updateEntityActions } = useEntities()
  updateEntityActions({ action: 'update', itemId: 1, entity: { ...entity, entityName: 'Vantrel.MeterAssociation' } })
  await flushPromises()
}

it('adds one reading, however often that is pressed, and keeps what is typed for other meters', async () => {
  const saved = { ...read, meterReadingId: 6, reading: 950 }
  let store = () => {}
  // The answer waits until store is called, which keeps the request under way for as long as the
  // test needs.
  vi.spyOn(ApiService, 'post').mockReturnValue(new Promise((resolve) => (store = () => resolve(answer(saved)))))
  const { panel, section, addButton, enterReading, enterTime } = await open()
  await enterReading('Lift Cycles', '12')
  // Typing for the lifts must not make the odometer's button usable, since each meter has its own
  // entry.
  expect(addButton('Odometer').attributes()).toHaveProperty('disabled')
  await enterReading('Odometer', '950')
  // Taken just now, unless the person says otherwise.
  expect(addButton('Odometer').attributes()).not.toHaveProperty('disabled')
  await enterTime('Odometer')
  // The first click is not awaited, so the second follows while the request is still open. Without
  // a guard there would be two equal readings.
  void addButton('Odometer').trigger('click')
  await addButton('Odometer').trigger('click')
  await flushPromises()
  // Comparing all calls also proves that there was one. The typed text has become the number 950,
  // the local time is sent in UTC, and no work order is given as null.
  expect(vi.mocked(ApiService.post).mock.calls).toEqual([
    [
      '/assets/meterreadings/CreateMeterReading',
      {
        meterReadingId: 0,
        meterAssociationId: 1,
        meterMethodId: 1,
        personId: undefined,
        workOrderId: null,
        description: null,
        reading: 950,
        readingTime: new Date('2026-03-06T08:00').toISOString(),
        suspect: false,
        latitude: 46.8,
        longitude: -92.1,
      },
    ],
  ])

  // The service has the new reading before its answer is released, so a search that follows finds
  // 950 as well.
  current = { ...current, ...saved }
  store()
  await flushPromises()
  // The window around stays open for the other meter.
  expect(panel.emitted('update-meter-reading')).toEqual([[saved, true]])
  expect(useEntities().actions).toMatchObject([{ action: 'create', itemId: 6, entityName: 'Vantrel.MeterReading' }])
  expect(section('Odometer').text()).toContain('Current Reading: 950')
  const typed = panel.findAll('input').map(({ element }) => element.value)
  // The lifts keep their 12 and the time that came with it, while both odometer fields are empty
  // again.
  expect(typed).toEqual(['12', expect.stringMatching(/T/), '', ''])
})

it('keeps a reading that could not be stored, and says why', async () => {
  vi.spyOn(ApiService, 'post').mockRejectedValue(new Error('Offline'))
  const { panel, section, addButton, enterReading, enterTime } = await open()
  await enterReading('Odometer', '950')
  await enterTime('Odometer')
  await addButton('Odometer').trigger('click')
  await flushPromises()
  expect(toasts.map(({ text }) => text)).toEqual(['Offline'])
  // After a plain error the entry stays for another try, and no event tells the window that
  // something was saved.
  expect(section('Odometer').get('input').element.value).toBe('950')
  expect(panel.emitted()).not.toHaveProperty('update-meter-reading')

  // Another try, whose answer gets lost, though not the reading: a third one would count it twice.
  vi.mocked(ApiService.post).mockImplementation(async () => {
    // Stored, although the caller gets an error: the state that a lost answer leaves behind.
    current = { ...current, reading: 950, readingTime: new Date('2026-03-06T08:00') }
    throw new LostAnswer('Offline.')
  })
  await addButton('Odometer').trigger('click')
  await flushPromises()
  expect(section('Odometer').text()).toContain('Current Reading: 950')
  // This time the field is emptied although the request threw, because the reading is already
  // there. Keeping it would invite the duplicate.
  expect(section('Odometer').get('input').element.value).toBe('')
})

it('has nothing left to add once a reading is cleared again', async () => {
  const { section, enterReading, enterTime } = await open()
  // The cast is needed because a found element is typed without a value.
  const time = () => (section('Odometer').findAll('input')[1].element as HTMLInputElement).value
  await enterReading('Odometer', '950')
  expect(time()).not.toBe('')
  await enterReading('Odometer', '')
  // The time was filled in along with the reading, so it leaves with it.
  expect(time()).toBe('')

  await enterReading('Odometer', '950')
  await enterTime('Odometer')
  await enterReading('Odometer', '')
  // A time that the person has entered is kept when the reading is cleared.
  expect(time()).toBe('2026-03-06T08:00')
})

it('offers no entry to people who may not add readings', async () => {
  // The kind now names a permission, and this test grants none, so reading stays possible but
  // entry does not.
  const kind = { ...entity, entityName: 'Vantrel.MeterReading', createPermissionName: 'AddReading' }
  vi.spyOn(useEntities(), 'requireEntity').mockResolvedValue(kind)
  const { panel } = await open()
  expect(panel.text()).toContain('Current Reading: 900')
  expect(panel.find('input').exists()).toBe(false)
})

// The columns are the keys of the record, the view, changes to the current reading, the labels of
// the two fields and the pattern for the text. In the second row the stub still returns a reading,
// but one that belongs to no work order, so the text has to begin with the entry field. The third
// pattern allows no capital L after the time, which rules out a life total there.
it.each([
  ['an asset', {}, {}, {}, ['Update Meter Reading', 'Update Meter Value'], /^Current Reading: 900.*Life Total: 1900/],
  [
    'a work order without a reading',
    { workOrderId: 3 },
    { sourceValue: 'workOrderId' },
    {},
    ['WO Meter Reading', 'WO Meter Value'],
    /^WO/,
  ],
  [
    'a work order with a suspect reading',
    { workOrderId: 3 },
    { sourceValue: 'workOrderId' },
    { workOrderId: 3, suspect: true },
    ['WO Meter Reading', 'WO Meter Value'],
    /^Reading:\s*Suspect 900\s*Date.Time: [^L]*WO/,
  ],
])('shows for %s what has been read', async (_, keys, view, more, fields, words) => {
  current = { ...current, ...more }
  const { section } = await open({ assetId: 7, ...keys }, view)
  // The name of the meter is cut off, so that the patterns can start at what follows it.
  const text = section('Odometer')
    .text()
    .replace(/^Odometer\s*/, '')
  expect(text).toMatch(words)
  // The lifts get the wording with value, on an asset as on a work order.
  expect(['Odometer', 'Lift Cycles'].map((name) => section(name).get('label').text())).toEqual(fields)
})

it('asks for certain readings of the newest device, and on a work order for all of its own', async () => {
  // The third argument of the latest call is its query, and the readings are asked for last.
  const asked = () => vi.mocked(ApiService.fetchItemList).mock.lastCall?.[2]
  const ofMeter = ['physicalMeter.meterAssociation.assetId', 'physicalMeter.meterAssociation.meterId']
  await open()
  // On an asset, the third condition is a choice between readings, and sorting by physical meter
  // from the highest key puts the newest device first.
  expect(asked()).toMatchObject({
    filter: { filters: [...ofMeter.map((field) => ({ field })), { logic: 'or' }] },
    orderBy: [{ field: 'physicalMeterId', dir: 'desc' }, { field: 'readingTime' }, { field: 'reading' }],
  })
  await open({ assetId: 7, workOrderId: 3 }, { sourceValue: 'workOrderId' })
  // On a work order its key takes the place of that choice, so no reading of it is left out.
  expect(asked()).toMatchObject({
    filter: { filters: [...ofMeter.map((field) => ({ field })), { field: 'workOrderId', value: 3 }] },
    orderBy: [{ field: 'workOrderId', dir: 'desc' }, { field: 'readingTime' }, { field: 'reading' }],
  })
})

it('says that there are no meters only until one is fitted, and offers to read them again', async () => {
  associations = []
  const { panel } = await open()
  expect(panel.text()).toContain('You currently do not have any Meters associated with this Asset.')
  associations = [odometer]
  isOffline = true
  // The read that this sets off fails, which leaves the panel without an answer and brings up the
  // button pressed below.
  await announceMeter()
  isOffline = false
  await panel
    .findAll('button')
    .find((button) => button.text() === 'Try again')
    ?.trigger('click')
  await flushPromises()
  expect(panel.text()).toContain('Current Reading: 900')
  // The earlier message must go, as it was true only for the empty list read at first.
  expect(panel.text()).not.toContain('do not have any')
})

it('lists for the history of work what was read, a line for each meter', async () => {
  const history = mount(WorkHistoryMeterReadings, { props: { item: { assetId: 7, workOrderId: 3 }, view: {} } })
  await flushPromises()
  // This is the whole text: the lifts have no reading and therefore get no line.
  expect(history.text()).toBe('Odometer (Miles): 900, 3/5/2026')
  // The first call reads the meters. It filters by asset alone, since a work order has readings
  // but no meters of its own.
  const [, , meters] = vi.mocked(ApiService.fetchItemList).mock.calls[0]
  expect(meters).toMatchObject({ filter: { filters: [{ field: 'assetId' }] } })
})
