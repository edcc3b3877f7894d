/*
 * Runs the composable inside a mounted component against a mocked `ApiService`, and follows what
 * is loaded, stored and merged. `started` plays the one association that the service holds. The
 * tests replace it to act as another user, and then call `catchUp` before `store`, as a save does.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import type { DataRecord } from '../../core/types'
import { useIntervalAssociations } from './useIntervalAssociations'

const entity = { entityId: 361, entityName: 'Vantrel.AssetPmAssignment', friendlyName: 'Asset PM' }
const place = { service: 'maintenance', resource: 'pmintervalassociations' }
const intervals = [
  { pmIntervalId: 5, name: 'Oil', pmIntervalTypeStandardId: 1 },
  { pmIntervalId: 6, name: 'Brakes', pmIntervalTypeAnnualId: 2 },
  { pmIntervalId: 7, name: 'Without a type' },
]

/** As the service has it: the first interval of a group has been started. */
let started: DataRecord

async function open() {
  setActivePinia(createPinia())
  started = { pmIntervalAssociationId: 8, pmIntervalId: 5, pmInterval: { pmIntervalGroupId: 3 } }
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (wanted) =>
    answer([{ ...entity, ...place, primaryKey: 'id', ...Object(wanted) }]),
  )
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ ...place, name: '', properties: {} }))
  vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer({ pmIntervalAssociationId: 0, editMetadata: [] }))
  // Any list other than the intervals is answered with `started`, so the same record tells the
  // group in force and the stored association.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_, resource) =>
    answer(resource === 'pmintervals' ? intervals : [started]),
  )
  let panel: ReturnType<typeof useIntervalAssociations> | undefined
  mount({
    setup: () => void (panel = useIntervalAssociations({ assetId: 2, pmId: 4 }, 361)),
    render: () => null,
  })
  // Waits for the start and for the rows, whose loading is set off by the start.
  await flushPromises()
  return panel!
}

it('stores what is entered, one after the other, and goes on from what has been stored', async () => {
  const { rows, store, originalPmIntervalGroupId } = await open()
  expect(originalPmIntervalGroupId.value).toBe(3)
  const associations = rows.value?.map(({ pmIntervalAssociation }) => pmIntervalAssociation) ?? []
  // Interval 7 has no type key and is dropped. The row for 6 is a blank one and not yet valid, so
  // it would not be stored.
  expect(associations).toMatchObject([
    { pmIntervalAssociationId: 8, valid: true },
    { pmIntervalAssociationId: 0, assetId: 2, pmIntervalId: 6 },
  ])

  const update = vi.spyOn(ApiService, 'updateItem').mockRejectedValueOnce(new Error('Offline'))
  const create = vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer({ pmIntervalAssociationId: 9 }))
  associations[1].valid = true
  // The failure of the first interval does not keep the second from being created.
  expect(await store()).toMatchObject([{ name: 'Oil' }])
  expect(create.mock.lastCall?.[2]).not.toHaveProperty('valid')

  update.mockResolvedValue(answer(null))
  expect(await store()).toEqual([])
  // The 8 is there twice, for the failed attempt and its repetition. The 9 is the key from the
  // creation, so the second save updates that row and creates nothing.
  expect(update.mock.calls.map(([, , id]) => id)).toEqual([8, 8, 9])
  expect(create).toHaveBeenCalledOnce()
})

it('takes over what others have entered since, and refuses one save after they have chosen another group', async () => {
  const { rows, catchUp, store, originalPmIntervalGroupId } = await open()
  const update = vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer(null))
  const create = vi
    .spyOn(ApiService, 'createItem')
    .mockClear()
    .mockResolvedValue(answer({ pmIntervalAssociationId: 9 }))
  const oil = () => rows.value?.[0].pmIntervalAssociation ?? {}
  oil().initialLastCompletionValue = 33_200
  started = { ...started, initialLastCompletionDate: '2026-06-01' }
  // The value was entered here and the date elsewhere, so both have to survive.
  await catchUp()
  await store()
  const both = { initialLastCompletionValue: 33_200, initialLastCompletionDate: '2026-06-01' }
  expect(update.mock.lastCall?.[3]).toMatchObject(both)

  // What was stored of this group is gone.
  started = { pmIntervalAssociationId: 10, pmIntervalId: 12, pmInterval: { pmIntervalGroupId: 4 } }
  await expect(catchUp()).rejects.toThrow(/^Somebody has chosen another PM Interval/)
  expect(originalPmIntervalGroupId.value).toBe(4)
  // The refusal has already recorded group 4 as the one in force, so the second attempt passes.
  await catchUp()
  await store()
  // The stored association now belongs to interval 12. Interval 5 therefore has no key any more
  // and is created again, with all that was entered.
  expect(create.mock.lastCall?.[2]).toMatchObject(both)
})
