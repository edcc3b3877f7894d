import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { ApiService } from '../api/ApiService'
import { dayCache, inOneDay, minutesUntil } from '../dayCache'
import type { DataRecord, Entity, EntityAction } from '../types'

interface CachedEntity {
  expiration: string
  entity: Entity
}

/** One field and the value wanted, such as `{ resource: 'workorders' }`. */
type Criteria = Partial<Entity>

/** Names are asked for in small letters, and may come with others. */
const comparable = (value: unknown) => (typeof value === 'string' ? value.toLowerCase() : value)

export const useEntities = defineStore('entities', () => {
  const cache = dayCache<CachedEntity[]>('entities')
  const items = shallowRef(cache.load() ?? [])
  /** What screens announced last, newest first. Always a new list, so that watchers see each announcement. */
  const actions = shallowRef<EntityAction[]>([])

  function entity(criteria: Criteria): Entity | null {
    const [field, value] = Object.entries(criteria)[0]
    const found = items.value.find(
      ({ entity: kept }: { entity: DataRecord }) => comparable(kept[field]) === comparable(value),
    )
    return found && minutesUntil(found.expiration) >= 0 ? found.entity : null
  }

  async function fetchEntityAdvanced(criteria: Criteria): Promise<Entity | null> {
    const held = entity(criteria)
    if (held) return held

    const { data } = await ApiService.fetchEntity(criteria)
    if (!data[0]) {
      console.error(`Unable to fetch entity with parameters ${JSON.stringify(criteria)}`)
      return null
    }
    keep(data[0])
    return entity(criteria)
  }

  const fetchEntity = (resource: string) => fetchEntityAdvanced({ resource })

  /** For callers that can't go on without the entity: rejects when the service doesn't know it. */
  async function requireEntity(criteria: Criteria) {
    const found = await fetchEntityAdvanced(criteria)
    if (!found) throw new Error('This kind of record is not known.')
    return found
  }

  function keep(entity: Entity) {
    const others = items.value.filter((item) => item.entity.resource !== entity.resource)
    items.value = [...others, { expiration: inOneDay(), entity }]
    cache.save(items.value)
  }

  async function fetchEntityProperties(entityId: number): Promise<DataRecord[]> {
    const { data } = await ApiService.fetchEntityProperties(entityId)
    return data
  }

  function updateEntityActions(
    done: Pick<EntityAction, 'action' | 'itemId' | 'source'> & { entity: Pick<Entity, 'entityId' | 'entityName'> },
  ) {
    const { action, itemId, source } = done
    const { entityId, entityName } = done.entity
    actions.value = [{ action, itemId, entityId, entityName, source }, ...actions.value].slice(0, 5)
  }

  /** Another address means other ids. */
  function clear() {
    items.value = []
    cache.clear()
  }

  return {
    items,
    actions,
    entity,
    fetchEntity,
    fetchEntityAdvanced,
    requireEntity,
    fetchEntityProperties,
    updateEntityActions,
    clear,
  }
})
