/*
 * Sends a record to the service, or through the caller's `send`, and merges the answer with what
 * was sent.
 */
import { ApiService } from '../../core/api/ApiService'
import { asStored } from '../../core/api/asStored'
import type { SaveRequest } from '../../core/contexts'
import type { DataRecord, Entity } from '../../core/types'
import { removeNestedObjects } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import { placeOf } from './readRecord'

/** Creates the record, or updates it once it has a key. Resolves with the record as the service has stored it. */
export async function storeRecord(
  { view, entity }: { view: ViewDefinition; entity: Entity },
  item: DataRecord,
  { urlParameters, send }: SaveRequest = {},
) {
  // The caller's own `send` gets the record with its nested objects, and `urlParameters` play no
  // part.
  if (send) return asStored(await send(item), item, entity.primaryKey)
  const { service, resource, operation } = placeOf({ view, entity })
  const query = urlParameters ? { operation, urlParameters } : operation
  const key = item[entity.primaryKey]
  // Nested objects are left out of the request only; `asStored` below still gets the whole item.
  const own = removeNestedObjects(item)
  // A key of 0, null or undefined means a new record, which is sent with 0.
  const { data } = key
    ? await ApiService.updateItem(service, resource, key, own, query)
    : await ApiService.createItem(service, resource, { ...own, [entity.primaryKey]: 0 }, query)
  return asStored(data, item, entity.primaryKey)
}
