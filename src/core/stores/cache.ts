import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import type { Schema } from '../schema'
import type { Entity, FieldType } from '../types'
import type { CardDefinition } from '../views'

/** What `ApiService` has fetched of the service's definitions and answers from until the app closes. */
export const useCache = defineStore('cache', () => {
  const schema = shallowRef<Schema[]>([])
  const entities = shallowRef<Entity[]>([])
  const fieldTypes = shallowRef<FieldType[]>([])
  const cards = shallowRef<CardDefinition[]>([])

  /** Another address means other definitions and ids. */
  function clear() {
    schema.value = []
    entities.value = []
    fieldTypes.value = []
    cards.value = []
  }

  return { schema, entities, fieldTypes, cards, clear }
})
