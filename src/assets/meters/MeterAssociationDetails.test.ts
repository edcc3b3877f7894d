/*
 * Takes the card that joins a meter to an asset through its saves, for a new association and for
 * an existing one. The stubs answer by resource, since association and first reading are separate
 * records that the card loads together. saveCard opens the card, lets a test type or change the
 * service meanwhile, saves, and returns the actions announced to the entity store. The tests
 * compare these and the records sent.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { navigate } from '../../core/navigation'
import { useEntities } from '../../core/stores/entities'
import type { CardParameters, DataRecord } from '../../core/types'
import MeterAssociationDetails from './MeterAssociationDetails.vue'

const schema = {
  name: 'meter-association',
  entityId: 'meterAssociationId',
  properties: { serialNumber: { title: 'Serial Number', inputType: 'InputText' } },
}
/**
 * Given in UTC, so the text expected below is the same in every time zone.
 */
const readingTime = new Date('2026-03-05T08:00Z')
/**
 * The length of the name serves as a key that differs between kinds: 12 for MeterReading, 16 for
 * MeterAssociation.
 */
const entityOf = (name: string) => ({
  entityId: name.length,
  entityName: `Vantrel.${name}`,
  service: 'assets',
  resource: '',
  friendlyName: '',
  primaryKey: '',
})

/**
 * The stub reads this when it is called, so a test can still empty it before it opens the card.
 */
let firstReadings: DataRecord[]

beforeEach(() => {
  setActivePinia(createPinia())
  firstReadings = [{ meterReadingId: 9 }]
  vi.spyOn(navigate, 'back').mockReturnValue()
  vi.spyOn(useEntities(), 'requireEntity').mockImplementation(async ({ entityName = '' }) =>
    entityOf(entityName.replace('Vantrel.', '')),
  )
  // The blank records carry more than may be sent, such as editMetadata and person; the first test
  // expects these to be gone.
  vi.spyOn(ApiService, 'fetchNewItem').mockImplementation(async (_, resource) =>
    answer(
      resource === 'meterassociations'
        ? { meterAssociationId: 0, assetId: null, disposition: {}, editMetadata: [] }
        : { meterReadingId: 0, reading: 0, readingTime, person: {}, editMetadata: [] },
    ),
  )
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => answer(firstReadings))
  // The offset lies within the physical meter here, while saving expects it on the reading itself.
  vi.spyOn(ApiService, 'fetchEditItem').mockImplementation(async (_, resource, id) =>
    answer(
      resource === 'meterassociations'
        ? { meterAssociationId: id, assetId: 7, editMetadata: [] }
        : { meterReadingId: id, reading: 50, readingTime, physicalMeter: { offset: 20 }, editMetadata: [] },
    ),
  )
  // Calls are cleared because the tests count them, and a spy may outlast the test that made it.
  vi.spyOn(ApiService, 'updateItem').mockClear().mockResolvedValue(answer({}))
  vi.spyOn(ApiService, 'post')
    .mockClear()
    .mockResolvedValue(answer({ meterAssociationId: 12 }))
})

async function saveCard(parameters: CardParameters, change?: (card: VueWrapper) => Promise<void>) {
  const card = mount(MeterAssociationDetails, { props: { view: { schema }, parameters }, attachTo: document.body })
  // Tries again until the field is there, as the card shows it only after its requests are
  // answered.
  await vi.waitFor(() => expect(card.find('.input-text').exists()).toBe(true))
  await flushPromises()
  // Runs between loading and saving, which is when a colleague's change would come in.
  await change?.(card)
  await card.get('.foot-bar button').trigger('click')
  await flushPromises()
  expect(navigate.back).toHaveBeenCalled()
  return { card, announced: useEntities().actions.map(({ action, itemId }) => [action, itemId]) }
}

it('fits a meter to the asset that the card was opened from, together with its first reading', async () => {
  const { announced } = await saveCard({ relationshipEntityId: 7 })
  const time = '2026-03-05T08:00:00.000Z'
  // A new meter and its reading go out in a single request, so one can not be stored without the
  // other being sent. The key 7 from the parameters becomes the asset, and times are sent as text.
  expect(ApiService.post).toHaveBeenCalledExactlyOnceWith('/assets/meterassociations/addmetertoasset', {
    meterAssociation: { meterAssociationId: 0, assetId: 7 },
    dateOn: time,
    offset: 0,
    meterReading: { meterReadingId: 0, reading: 0, readingTime: time, offset: 0 },
  })
  // The key 12 comes from the answer; the blank record still had 0.
  expect(announced).toEqual([['create', 12]])
})

it('corrects a meter and its first reading', async () => {
  const { announced } = await saveCard({ contentId: 4 })
  const sent = vi.mocked(ApiService.updateItem).mock.calls
  expect(sent.map(([, resource, id]) => [resource, id])).toEqual([
    ['meterassociations', 4],
    ['meterreadings', 9],
  ])
  // The fourth argument is the record sent. Its offset of 20 was taken out of the physical meter.
  expect(sent[1][3]).toMatchObject({ reading: 50, offset: 20 })
  // Announced in the opposite order of the requests: the reading before its association.
  expect(announced).toEqual([
    ['update', 9],
    ['update', 4],
  ])
})

it('leaves to both records what a colleague has changed in them meanwhile', async () => {
  await saveCard({ contentId: 4 }, async (card) => {
    const field = card.get<HTMLInputElement>('.input-text input')
    field.element.focus()
    await field.setValue('X-9')
    // Replaced after the card has loaded, so only a fresh read on saving can find these values.
    vi.mocked(ApiService.fetchEditItem).mockImplementation(async (_, resource, id) =>
      answer(
        resource === 'meterassociations'
          ? { meterAssociationId: id, assetId: 7, dispositionId: 2 }
          : { meterReadingId: id, reading: 60, readingTime },
      ),
    )
  })
  // The typed serial number is laid over the newer record, which keeps its disposition 2. The
  // reading was not touched here, so the colleague's 60 stands and the 50 first loaded does not
  // return.
  expect(vi.mocked(ApiService.updateItem).mock.calls.map(([, , , record]) => record)).toMatchObject([
    { serialNumber: 'X-9', dispositionId: 2 },
    { reading: 60 },
  ])
})

it('sends no reading for a meter that nobody has read', async () => {
  firstReadings = []
  const { card } = await saveCard({ contentId: 4 })
  expect(card.text()).toContain('There are no meter readings defined for this meter.')
  // The one update is that of the association.
  expect(ApiService.updateItem).toHaveBeenCalledTimes(1)
})
