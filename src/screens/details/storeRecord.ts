import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import type { SaveRequest } from '../../core/contexts'
import type { DataRecord, Entity } from '../../core/types'
import { isRecord, removeNestedObjects } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import { placeOf } from './readRecord'

/**
 * The record as the service has stored it. An update may be answered without it: then what was sent is stored, under the
 * key that it had. Which record a creation has made, only the answer can say.
 */
export function storedRecord(answer: unknown, sent: DataRecord, keyName: string): DataRecord {
  if (isRecord(answer) && answer[keyName]) return answer
  if (sent[keyName]) return { ...sent, customFieldContent: undefined }
  throw new LostAnswer('The service has not said how it is stored.')
}

/** Creates the record, or updates it once it has a key. Resolves with the record as the service has stored it. */
export async function storeRecord(
  { view, entity }: { view: ViewDefinition; entity: Entity },
  item: DataRecord,
  { urlParameters, send }: SaveRequest = {},
) {
  if (send) return storedRecord(await send(item), item, entity.primaryKey)
  const { service, resource, operation } = placeOf({ view, entity })
  const query = urlParameters ? { operation, urlParameters } : operation
  const key = item[entity.primaryKey]
  const own = removeNestedObjects(item)
  const { data } = key
    ? await ApiService.updateItem(service, resource, key, own, query)
    : await ApiService.createItem(service, resource, { ...own, [entity.primaryKey]: 0 }, query)
  return storedRecord(data, item, entity.primaryKey)
}
