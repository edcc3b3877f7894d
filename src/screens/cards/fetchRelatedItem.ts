import { ApiService } from '../../core/api/ApiService'
import { relatedKeyOf } from '../../core/cardParameters'
import type { CardParameters, DataRecord } from '../../core/types'
import { getObjectProperty, isRecord } from '../../core/values'

interface Source {
  service: string
  resource: string
  /** The name of its key field. */
  keyName: string
  /** What must come along, as "WorkRequest.WorkOrder". */
  expands: string[]
  /** The field that it is read for. A screen may hand over a record that lacks what is related to it. */
  needs: string
}

/**
 * The record that the one on the card belongs to. The screen that led here hands it over; in a new window there is only
 * its key, which the card's own record may know better.
 */
export async function fetchRelatedItem(
  parameters: CardParameters | null | undefined,
  { service, resource, keyName, expands, needs }: Source,
  key: number | undefined = relatedKeyOf(parameters),
): Promise<DataRecord> {
  const handedOver: unknown = parameters?.relatedItem
  if (!key) throw new Error('It is not known what this belongs to. Please open it from there.')
  if (isRecord(handedOver) && handedOver[keyName] === key && getObjectProperty(handedOver, needs)) return handedOver
  const query = { expands: expands.map((name) => ({ name })) }
  return (await ApiService.fetchItem<DataRecord>(service, resource, key, query)).data
}
