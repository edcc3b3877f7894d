/*
 * Reads what hangs on a purchase document: its part lines, its work requests and the name of its
 * purchase type. Both lists go through one reader, which filters by the document's own id and has
 * `allPages` call it with the page to fetch.
 */
import { allPages } from '../../core/api/allPages'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import type { DataRecord } from '../../core/types'

/**
 * The resource of the part lines is cut from these names: `purchaseOrderId` becomes
 * `purchaseorderitems`.
 */
type Key = 'purchaseRequisitionId' | 'purchaseOrderId' | 'purchaseReceiptId'

const readAll = (area: string, resource: string, key: Key, document: DataRecord, related: string) =>
  allPages((page) => {
    // The key serves twice, as the field to filter on and as the property that holds the id.
    const filter = allOf(equals(key, document[key]))
    return ApiService.fetchItemList<DataRecord[]>(area, resource, { expands: [{ name: related }], filter, page })
  })

/** The parts that a document asks for. */
export const fetchPartLines = (key: Key, document: DataRecord) =>
  readAll('procurement', key.replace(/Id$/, 'Items').toLowerCase(), key, document, 'Part')

/** What a document has a vendor do. */
export const fetchWorkRequests = (key: Key, document: DataRecord) =>
  readAll('maintenance', 'workrequests', key, document, 'Disposition.Status')

/** "Parts" or "Services". */
export async function purchaseTypeName({ purchaseType, purchaseTypeId }: DataRecord): Promise<string> {
  // An expanded type saves the request.
  if (purchaseType) return purchaseType.purchaseTypeName
  return (await ApiService.fetchItem('procurement', 'purchasetypes', purchaseTypeId)).data.purchaseTypeName
}
