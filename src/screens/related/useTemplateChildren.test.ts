/*
 * Takes the child collections out of a new record and stores them under its parent, with the
 * methods of ApiService replaced by spies. One record passes through both steps: the template
 * metadata decides what leaves it and in which order, and saving works on what was taken. One of
 * three collections is refused and another disabled, so that success, failure and omission show in
 * a single run.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import type { Entity } from '../../core/types'
import { useTemplateChildren } from './useTemplateChildren'

const entity: Entity = {
  entityId: 2,
  entityName: 'Vantrel.Asset',
  service: 'assets',
  resource: 'assets',
  friendlyName: 'Asset',
  primaryKey: 'assetId',
}
const property = (entityPropertyId: number, entityPropertyName: string, typeDescription = 'Collection') => ({
  entityPropertyId,
  entityPropertyName,
  fieldType: { dataType: { typeDescription } },
})

beforeEach(() => setActivePinia(createPinia()))

it('stores what a template brings along under the new record, and names what could not be stored', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The ids put PersonsAssets (3) before Meters (9) and Keys (12), whatever the order here. Name
  // is no collection and therefore stays in the record.
  const templateApplicableProperties = [
    property(9, 'Meters'),
    property(3, 'PersonsAssets'),
    property(1, 'Name', 'Plain'),
    property(12, 'Keys'),
  ]
  vi.spyOn(ApiService, 'get').mockResolvedValue(answer({ templateApplicableProperties }))
  vi.spyOn(ApiService, 'fetchSchema').mockImplementation(async (name) =>
    answer({ name, title: name, service: 'assets', resource: `${name}s`, entityId: 'id', properties: {} }),
  )
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([]))
  const create = vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, resource) => {
    if (resource === 'meters') throw { status: 400, data: { unit: ['Not in km.'] } }
    return answer({})
  })
  const children = useTemplateChildren()
  const record = { name: 'Truck', meters: [{ unit: 'km' }], personsAssets: [{ personId: 4 }], keys: [{ number: 1 }] }

  await children.takeFrom(record, entity)
  expect(record).toEqual({ name: 'Truck' })
  expect(children.schemata.map(({ name }) => name)).toEqual(['driver-assignment', 'meter', 'key'])

  // Goes by the title of a schema, which the spy above makes equal to its name.
  children.disabled = ['key']
  await children.saveAll('assetId', 77)
  // Stores nothing more, because the first call empties the items before it waits for an answer.
  await children.saveAll('assetId', 77)
  expect(create.mock.calls).toEqual([
    ['assets', 'driver-assignments', { personId: 4, assetId: 77 }],
    ['assets', 'meters', { unit: 'km', assetId: 77 }],
  ])
  expect(toasts).toMatchObject([{ text: expect.stringContaining('without these'), reasons: ['meter: Not in km.'] }])
})
