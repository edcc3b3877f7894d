/*
 * Turns the id or name of an entity into the name of the card that lists its records or shows one
 * of them. Names are first resolved to ids, and the functions for ids then build the result from
 * the entity's resource. Only list cards have a table of exceptions, which goes before that rule.
 */
import { useEntities } from '../../core/stores/entities'
import { singularize } from '../../core/text'
import type { Entity } from '../../core/types'

/** Lists that don't go by the name of their entity's resource, by entity id. */
const listCards: Record<number, string> = {
  5: 'interactive-lists-list',
  35: 'vendor-stores-list',
  37: 'inventory-transactions-list',
  45: 'part-usage-history',
  52: 'purchase-orders-list',
  54: 'part-stores-list',
  56: 'part-store-location-types-list',
  58: 'parts-under-minimum-list',
  59: 'part-inventory-list',
  61: 'inventory-count-list',
  66: 'financial-transaction-details-list',
  73: 'purchase-requisitions-list',
  78: 'parts-on-order-list',
  104: 'driver-assignments-list',
  113: 'technician-task-status-list',
  123: 'work-orders-list',
  128: 'personnel-certifications-list',
  139: 'asset-permits-list',
  154: 'vmrs-codes',
  159: 'work-requests-list',
  166: 'work-estimates-list',
  171: 'vmrs-codes',
  184: 'meter-readings-list',
  187: 'organizational-units-list',
  194: 'vmrs-codes',
  196: 'standard-repairs-list',
  202: 'vmrs-codes',
  204: 'purchase-receipts-list',
  205: 'purchase-returns-list',
  208: 'purchasereceiptpartsanalytics-list',
  209: 'purchase-return-parts-list',
  217: 'fluid-usage-list',
  228: 'pm-assets-list',
  240: 'warranty-claims-list',
  241: 'blanket-purchase-orders-list',
  252: 'allocated-costs-list',
  258: 'vmrs-codes',
  259: 'vmrs-codes',
  260: 'vmrs-codes',
  261: 'vmrs-codes',
  296: 'general-accounting-list',
  297: 'general-accounting-waste-recycling-list',
}

/**
 * Rejects for an unknown entity, and the functions below pass that on to their callers.
 */
const findEntity = (criteria: Partial<Entity>) => useEntities().requireEntity(criteria)

/**
 * The lookup runs only if the table has no entry: 258 gives "vmrs-codes" at once, while an entity
 * 1 with the resource "assets" gives "assets-list".
 */
export async function getListCardFromEntityId(entityId: number) {
  return listCards[entityId] ?? `${(await findEntity({ entityId })).resource}-list`
}

/**
 * The table doesn't apply here, so even an id that it contains is looked up and named after its
 * resource.
 */
export async function getDetailCardFromEntityId(entityId: number) {
  return `${singularize((await findEntity({ entityId })).resource)}-details`
}

/**
 * Goes by way of the id, so that the exceptions hold for names as well.
 */
export async function getListCardFromEntityName(entityName: string) {
  return getListCardFromEntityId((await findEntity({ entityName })).entityId)
}

export async function getDetailCardFromEntityName(entityName: string) {
  return getDetailCardFromEntityId((await findEntity({ entityName })).entityId)
}
