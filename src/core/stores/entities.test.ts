/*
 * Checks how the entities store keeps what it fetched, in memory and in localStorage, when an
 * entry expires, and how announced actions are listed. The clock is fixed at noon on 1 May, so an
 * entity fetched then expires at noon on 2 May.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import type { Entity } from '../types'
import { announce } from '../useEntityActions'
import { useEntities } from './entities'

const workOrder: Entity = {
  entityId: 7,
  entityName: 'Vantrel.WorkOrder',
  service: 'maintenance',
  resource: 'workorders',
  friendlyName: 'Work order',
  primaryKey: 'workOrderId',
}

beforeEach(() => {
  // Entities are kept here beyond a single store, so a test would otherwise find those of the one
  // before.
  localStorage.clear()
  setActivePinia(createPinia())
  vi.useFakeTimers({ now: new Date('2026-05-01T12:00:00Z') })
})
afterEach(() => void vi.useRealTimers())

it('asks once a day for an entity, also after a restart, by whichever field', async () => {
  const request = vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([workOrder]))
  await useEntities().fetchEntity('workorders')
  // A new Pinia stands for a restart: the store starts again from localStorage alone.
  setActivePinia(createPinia())
  expect(await useEntities().fetchEntityAdvanced({ entityId: 7 })).toEqual(workOrder)
  expect(await useEntities().fetchEntityAdvanced({ entityName: 'Vantrel.WorkOrder' })).toEqual(workOrder)
  expect(request).toHaveBeenCalledTimes(1)

  // Thirty seconds past the expiry minutesUntil is not yet below zero, so the entity still counts.
  // At 61 seconds it is, and entity() gives null.
  vi.setSystemTime(new Date('2026-05-02T12:00:30Z'))
  expect(useEntities().entity({ entityId: 7 })).toEqual(workOrder)
  vi.setSystemTime(new Date('2026-05-02T12:01:01Z'))
  expect(useEntities().entity({ entityId: 7 })).toBeNull()

  await useEntities().fetchEntity('workorders')
  expect(request).toHaveBeenCalledTimes(2)
  // The expired entry is replaced, not joined, because keep() first drops the one with the same
  // resource.
  expect(useEntities().items).toHaveLength(1)
})

it('finds a kept entity by its resource in small letters', async () => {
  const request = vi
    .spyOn(ApiService, 'fetchEntity')
    .mockResolvedValue(answer([{ ...workOrder, resource: 'WorkOrders' }]))
  // After fetching, the store looks the entity up again by the same criteria. If capitals counted,
  // this would give null although the service had answered.
  expect(await useEntities().fetchEntity('workorders')).toMatchObject({ entityId: 7 })
  await useEntities().fetchEntity('workorders')
  expect(request).toHaveBeenCalledTimes(1)
})

it('keeps nothing of an unknown entity, and nothing once another address is chosen', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const request = vi.spyOn(ApiService, 'fetchEntity').mockResolvedValueOnce(answer([]))
  expect(await useEntities().fetchEntity('unknown')).toBeNull()
  // An empty answer returns before keep(), so nothing is written.
  expect(localStorage.getItem('entities')).toBeNull()

  request.mockResolvedValue(answer([workOrder]))
  await useEntities().fetchEntity('workorders')
  useEntities().clear()
  expect(useEntities().entity({ entityId: 7 })).toBeNull()
  // The first check covers the list in memory; a new store shows that the copy in localStorage is
  // gone as well.
  setActivePinia(createPinia())
  expect(useEntities().entity({ entityId: 7 })).toBeNull()
})

it('announces by name what screens know by its id, also after a day, and what is no entity of the service', async () => {
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([workOrder]))
  await useEntities().fetchEntity('workorders')
  // The entry expired a day ago and entity() would give null, yet the announcement must still
  // carry the id 7.
  vi.setSystemTime(new Date('2026-05-03T12:00:00Z'))
  announce('Vantrel.WorkOrder', 'update', 5)
  announce('SecurityGroup', 'create', 6)
  expect(useEntities().actions).toMatchObject([
    { action: 'create', itemId: 6, entityName: 'SecurityGroup' },
    { action: 'update', itemId: 5, entityName: 'Vantrel.WorkOrder', entityId: 7 },
  ])
})

it('announces the five newest actions in a new list each time', () => {
  const entities = useEntities()
  // Holds on to the list itself. It stays empty below because each announcement replaces the list
  // instead of adding to it.
  const before = entities.actions
  for (let itemId = 1; itemId <= 6; itemId++)
    entities.updateEntityActions({ action: 'update', itemId, entity: workOrder, source: 'card-1' })

  expect(before).toEqual([])
  // Six were announced and five are kept, so the oldest, 1, drops out.
  expect(entities.actions.map(({ itemId }) => itemId)).toEqual([6, 5, 4, 3, 2])
  // Of the entity only its id and name are taken over.
  expect(entities.actions[0]).toEqual({
    action: 'update',
    itemId: 6,
    entityId: 7,
    entityName: 'Vantrel.WorkOrder',
    source: 'card-1',
  })
})
