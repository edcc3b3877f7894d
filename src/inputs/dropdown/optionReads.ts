import { ApiService } from '../../core/api/ApiService'
import { isForbidden } from '../../core/api/isRefusal'
import { addFilters, equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import type { ApiResponse, DataRecord, DataValue, QueryOperation } from '../../core/types'
import { isRecord, deepCopy } from '../../core/values'
import type { OptionValue } from './dropDownProps'

const RETRY_AFTER = 5000

const underway = new Map<string, Promise<ApiResponse<DataRecord[]>>>()

/**
 * A form can hold a dozen fields with the same options. Those that ask in the same moment share one read; whoever asks
 * later gets one of his own, so nobody sees anything old.
 */
function readTogether(service: string, resource: string, operation: QueryOperation) {
  const key = JSON.stringify([service, resource, operation])
  const shared = underway.get(key)
  if (shared) return shared

  const read = ApiService.fetchItemList<DataRecord[]>(service, resource, operation)
  underway.set(key, read)
  queueMicrotask(() => underway.delete(key))
  return read
}

/** Tries again after a failure, unless the list is refused or nobody waits for it any more. */
export async function fetchItemList(
  service: string,
  resource: string,
  operation: QueryOperation,
  isWanted: () => boolean,
  tries: number = constants.Config.INPUT_DROPDOWN_TRIES,
): Promise<DataRecord[]> {
  try {
    return (await readTogether(service, resource, operation)).data
  } catch (failure) {
    if (tries <= 0 || isForbidden(failure)) throw failure
    await new Promise((resolve) => setTimeout(resolve, RETRY_AFTER))
    return isWanted() ? fetchItemList(service, resource, operation, isWanted, tries - 1) : []
  }
}

/** One record by its id. Some kinds of records are read beside their list, and some only through it. */
export async function fetchSingleItem(
  service: string,
  resource: string,
  id: OptionValue,
  operation: QueryOperation = {},
  throughList?: { value: string; assetId?: number },
): Promise<DataRecord | undefined> {
  // A name can't be read like a key.
  if (!throughList && Number.isNaN(Number(id))) return undefined
  const query = deepCopy(operation)
  delete query.filter
  delete query.orderBy

  if (throughList) {
    const { value, assetId } = throughList
    const conditions = [equals(value, id)]
    if (assetId) conditions.push(equals('assetId', assetId))
    addFilters(query, conditions)
    return firstRecord((await ApiService.fetchItemList(service, resource, { ...query, amount: 1, page: 1 })).data)
  }

  const kind = resource.replace(/\/list$/, '')
  const path = kind === 'sites' || kind === 'personnel' ? `${kind}/list` : kind
  return firstRecord((await ApiService.fetchItem(service, path, id, query)).data)
}

const firstRecord = (answer: DataValue): DataRecord | undefined =>
  [answer].flat().find((record: unknown) => isRecord(record))
