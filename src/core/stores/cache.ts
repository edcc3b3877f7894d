import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import type { Schema } from '../schema'
import type { CardDefinition } from '../views'

/** What `ApiService` has fetched of the service's definitions and answers from until the app closes. */
export const useCache = defineStore('cache', () => {
  const schema = shallowRef<Schema[]>([])
  const cards = shallowRef<CardDefinition[]>([])

  /** Another address means other definitions. */
  function clear() {
    schema.value = []
    cards.value = []
  }

  return { schema, cards, clear }
})
