/*
 * Checks what can be done with a saved query: the command that opens it in the list for its kind
 * of record, and the form that changes it. Queries are built by queryOf() with the changes that a
 * test needs, and command() mounts the button for one. Navigation is mocked, so that the card and
 * the parameters handed to it can be compared. The set-up renews the stores and signs a person in
 * with access to four lists.
 */
import { flushPromises, mount, shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { toasts } from '../../core/messages'
import { navigate } from '../../core/navigation'
import type { SavedQuery } from '../../core/savedQueries'
import { useEntities } from '../../core/stores/entities'
import { useSecurity } from '../../core/stores/security'
import { useUser } from '../../core/stores/user'
import type { Entity, QueryOperation } from '../../core/types'
import SpecificationForm from '../../screens/form/SpecificationForm.vue'
import QuerySpecifications from './QuerySpecifications.vue'
import ViewQueryCommand from './ViewQueryCommand.vue'

const me = 2
const entityOf = (entityId: number, name: string): Entity => ({
  entityId,
  entityName: `Vantrel.${name}`,
  friendlyName: name,
  service: 'any',
  resource: name.toLowerCase(),
  primaryKey: 'id',
})

/**
 * Underscores stand both in names of columns and in plain values and titles, so that a replacement
 * that goes too far shows.
 */
const operation: QueryOperation = {
  filter: {
    logic: 'and',
    filters: [
      { field: 'site_name', operator: 'eq', value: 'North_Depot', alternateField: 'asset_siteId', alternateValue: 3 },
      { logic: 'or', filters: [{ field: 'asset_site_name', operator: 'eq', value: 'a_b' }] },
    ],
  },
  orderBy: [{ title: 'My_Title', field: 'site_name', dir: 'asc' }],
  groupBy: [{ field: 'site_name', dir: 'asc' }],
  aggregates: [{ title: null, aggregate: 'count', field: null, column: 'site_name' }],
}

/**
 * By default the query belongs to the person signed in and is about work orders.
 */
const queryOf = (changes: Partial<SavedQuery> = {}): SavedQuery => ({
  queryId: 7,
  name: 'Mine',
  entityId: 123,
  entity: entityOf(123, 'WorkOrder'),
  personId: me,
  queryAvailabilityId: 1,
  value: JSON.stringify({ operation }),
  ...changes,
})

beforeEach(() => {
  setActivePinia(createPinia())
  useUser().data = { personId: me }
  const cards = ['work-orders-list', 'part-inventory-list', 'parts-over-maximum-list', 'vmrs-codes']
  useSecurity().setUserPermissions(cards.map((name) => ({ name, permissionTypeId: 3 })))
  vi.spyOn(navigate, 'to').mockResolvedValue()
  toasts.length = 0
})

/**
 * Waits for what the command reads, then gives its button, which may not exist.
 */
async function command(changes?: Partial<SavedQuery>) {
  const shown = mount(ViewQueryCommand, { props: { item: queryOf(changes) } })
  await flushPromises()
  return shown.find('button')
}

// Paths replace the names in field and alternateField, also in a nested filter, in orderBy and in
// groupBy. The value North_Depot, the title and the column of an aggregate keep their underscores.
it('opens the list with paths in place of the names of columns, and all else as it was saved', async () => {
  await (await command()).trigger('click')
  expect(navigate.to).toHaveBeenCalledWith('work-orders-list', {
    queryId: 7,
    openAdvancedFilter: true,
    operation: {
      filter: {
        logic: 'and',
        filters: [
          {
            field: 'site.name',
            operator: 'eq',
            value: 'North_Depot',
            alternateField: 'asset.siteId',
            alternateValue: 3,
          },
          { logic: 'or', filters: [{ field: 'asset.site.name', operator: 'eq', value: 'a_b' }] },
        ],
      },
      orderBy: [{ title: 'My_Title', field: 'site.name', dir: 'asc' }],
      groupBy: [{ field: 'site.name', dir: 'asc' }],
      aggregates: [{ title: null, aggregate: 'count', field: null, column: 'site_name' }],
    },
  })
})

const inventory = { entityId: 59, entity: entityOf(59, 'PartInventory') }
const codes = { entityId: 258, entity: entityOf(258, 'SystemCode') }
/**
 * Ordering by this field is what tells the second list from the plain inventory: both are about
 * entity 59.
 */
const overMaximum = JSON.stringify({ operation: { orderBy: [{ field: 'qtyOverMaximum' }] } })

it.each<[string, Partial<SavedQuery>, object]>([
  ['part-inventory-list', inventory, {}],
  ['parts-over-maximum-list', { ...inventory, value: overMaximum }, {}],
  ['vmrs-codes', codes, codes],
])('leads to %s', async (card, changes, parameters) => {
  await (await command(changes)).trigger('click')
  expect(navigate.to).toHaveBeenCalledWith(card, expect.objectContaining(parameters))
})

it('offers the list of the kind of record that was chosen last, however late the others are found', async () => {
  // Holds back the answers about the kinds of record, so that the test decides on their order.
  const answers: (() => void)[] = []
  vi.spyOn(useEntities(), 'requireEntity').mockImplementation(
    ({ entityId = 0 }) =>
      new Promise((resolve) => answers.push(() => resolve(entityOf(entityId, entityId === 1 ? 'Assets' : 'Tasks')))),
  )
  // Both lists are permitted, so that a wrong choice would show as a button leading to the other.
  useSecurity().setUserPermissions(['assets-list', 'tasks-list'].map((name) => ({ name, permissionTypeId: 3 })))
  const shown = mount(ViewQueryCommand, { props: { item: queryOf({ entityId: 1, value: null }) } })
  await shown.setProps({ item: queryOf({ entityId: 2, value: null }) })
  // The newer request is answered first and the one for Assets last, which must not replace Tasks.
  for (const tell of answers.reverse()) {
    tell()
    await flushPromises()
  }
  await shown.get('button').trigger('click')
  // A query without a value opens the list with an empty operation.
  expect(navigate.to).toHaveBeenCalledWith('tasks-list', expect.objectContaining({ operation: {} }))
})

it('says so when the query is damaged', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // The button is there for broken JSON too; the fault is told upon the click.
  await (await command({ value: '{' })).trigger('click')
  await flushPromises()
  expect(toasts).toHaveLength(1)
  expect(navigate.to).not.toHaveBeenCalled()
})

it.each([
  ['the owner', me, false, true],
  ['another person', 3, false, false],
  ['another person who may change them all', 3, true, true],
])('lets %s change and view it only as they may', async (_, personId, isPermitted, mayChange) => {
  const { permissions } = useSecurity()
  const all = { name: 'AllowModificationOfVsnsEntries', permissionTypeId: 2 }
  // Hands over the earlier permissions as well, so that access to the lists remains.
  if (isPermitted) useSecurity().setUserPermissions([...permissions, all])
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ name: 'work-order', properties: {} }))
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))

  expect((await command({ personId })).exists()).toBe(mayChange)

  // Starts as the opposite of what is expected, so that the form has to set readonly itself in
  // either case.
  const schema = { name: 'query', properties: { name: { readonly: mayChange }, value: {} } }
  const props = { schema, item: queryOf({ personId }) }
  // Keeps the real SpecificationForm among the stubs, since the schema is read from the
  // ContentForm inside it.
  const form = shallowMount(QuerySpecifications, { props, global: { stubs: { SpecificationForm: false } } })
  await flushPromises()
  const shown = form.findComponent({ name: 'ContentForm' }).props('schema').properties
  expect(shown.name.readonly).toBe(!mayChange)
  expect(shown.value).toMatchObject({ hidden: false, resource: { schema: { name: 'work-order' } } })
  // What the form changes for its own use must not reach the schema that was handed in.
  expect(schema.properties).toEqual({ name: { readonly: mayChange }, value: {} })
})

it('drops the conditions with the kind of record that they were about', async () => {
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ name: 'any', properties: {} }))
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  const item = reactive(queryOf())
  const form = shallowMount(QuerySpecifications, { props: { schema: { name: 'query', properties: {} }, item } })
  // Another item brings another kind of record too, but nobody changed it there: its conditions
  // must stay.
  await form.setProps({ item: reactive(queryOf({ entityId: 1, value: 'of another record' })) })
  expect(form.getComponent(SpecificationForm).props('item').value).toBe('of another record')

  await form.setProps({ item })
  // Here the kind changes within the same item, so that its old conditions no longer fit. The
  // empty filter is written into the item itself.
  item.entityId = 1
  await flushPromises()
  // As in lists, all of the next ones must be met.
  expect(JSON.parse(item.value ?? '')).toEqual({ operation: { filter: { logic: 'and', filters: [] } } })
})
