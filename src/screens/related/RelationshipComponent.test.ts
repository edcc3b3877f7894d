/*
 * Checks how a relationship's definition and the parent's key become the props of DetailList,
 * which shallowMount leaves as a stub.
 */
import { shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { equals } from '../../core/api/query'
import DetailList from './DetailList.vue'
import RelationshipComponent from './RelationshipComponent.vue'

const relationship = { foreignKey: 'workOrderId', defaults: { operation: {} } }
/**
 * The changes replace whole entries of the relationship; referencedEntityId becomes the parentKey
 * of the list.
 */
const open = (changes: object, referencedEntityId?: number) => {
  setActivePinia(createPinia())
  const view = { name: 'relationship', title: 'Tasks', relationship: { ...relationship, ...changes } }
  return shallowMount(RelationshipComponent, {
    props: { view, entityId: 1, item: { isOpen: true }, referencedEntityId },
  })
}

// Filters are tested against the parent, whose isOpen is true: the one that asks for true allows
// adding, the one that asks for false forbids it.
it.each([
  [{}, { canAdd: true, canUpdate: true, showAdd: true }],
  [
    { canAdd: false, showAddButton: false },
    { canAdd: false, showAdd: false },
  ],
  [{ canAdd: { operation: { filter: { filters: [equals('isOpen', true)] } } } }, { canAdd: true }],
  [{ canAdd: { operation: { filter: { filters: [equals('isOpen', false)] } } } }, { canAdd: false }],
  [{ details: { view: 'task-details', canUpdate: false } }, { canUpdate: false }],
])('allows what the relationship %o does', (changes, allowed) => {
  const parent = { parentKey: 9, parentKeyName: 'workOrderId' }
  expect(open(changes, 9).getComponent(DetailList).props()).toMatchObject({ ...parent, ...allowed })
})

it('lists nothing for a record that is not saved yet: it would be what belongs to others', () => {
  // relatedQuery sets no condition on the parent for a key of 0, so a list would read everyone's
  // records.
  expect(open({}, 0).findComponent(DetailList).exists()).toBe(false)
})
