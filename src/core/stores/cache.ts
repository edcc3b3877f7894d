import { defineStore } from 'pinia'
import { ref } from 'vue'
import type { Schema } from '../schema'
import type { Entity, FieldType } from '../types'
import type { CardDefinition } from '../views'

/** What `ApiService` has fetched of the service's definitions and answers from until the app closes. */
export const useCache = defineStore('cache', () => {
  const schema = ref<Schema[]>([])
  const entities = ref<Entity[]>([])
  const fieldTypes = ref<FieldType[]>([])
  const cards = ref<CardDefinition[]>([])

  /** Another address means other definitions and ids. */
  function clear() {
    schema.value = []
    entities.value = []
    fieldTypes.value = []
    cards.value = []
  }

  return { schema, entities, fieldTypes, cards, clear }
})
