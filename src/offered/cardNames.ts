/*
 * Turns an entity's id or name into the names of its cards. The functions that take a name find
 * the id first and pass it on, so the naming rule itself is written once for each kind of card.
 */
import { useEntities } from '../core/stores/entities'
import { singularize } from '../core/text'
import type { Entity } from '../core/types'
import { getListCardFromEntityId } from '../screens/cards/cardNames'

const findEntity = (criteria: Partial<Entity>) => useEntities().requireEntity(criteria)

export async function getDetailCardFromEntityId(entityId: number) {
  return `${singularize((await findEntity({ entityId })).resource)}-details`
}

export async function getListCardFromEntityName(entityName: string) {
  return getListCardFromEntityId((await findEntity({ entityName })).entityId)
}

export async function getDetailCardFromEntityName(entityName: string) {
  return getDetailCardFromEntityId((await findEntity({ entityName })).entityId)
}
