import { useEntities } from './stores/entities'
import type { Entity } from './types'

/**
 * Answers whether the person may do something with records of a kind. Mostly that is known from before; until it is,
 * nothing is kept from them, so that no command vanishes under the finger.
 */
export function useRights(resource: string) {
  const entities = useEntities()
  entities.fetchEntity(resource).catch(console.error)
  return (may: (entity: Entity) => boolean) => {
    const entity = entities.entity({ resource })
    return !entity || may(entity)
  }
}
