import { computed, ref, type Ref, shallowRef } from 'vue'
import { ApiService } from '../core/api/ApiService'
import { asListed, narrow, searchFilters } from '../core/api/query'
import { askUntil } from '../core/api/whoAsks'
import { beforePrinting } from '../core/browser/printing'
import { inTime } from '../core/inTime'
import { messages } from '../core/messages'
import type { Schema } from '../core/schema'
import { useUser } from '../core/stores/user'
import type { DataRecord, QueryOperation } from '../core/types'
import { useNewestRequest } from '../core/useNewestRequest'
import type { ListPlace } from '../screens/rows/listPlace'
import { MOST_PRINTED } from '../widgets/grid/printedPart'
import { listQuery, type QueriedList } from './listQuery'

export const PAGE_SIZE = 20

interface ListSource extends QueriedList {
  readonly defaultOperation: QueryOperation
  readonly startOperation: QueryOperation
}

/** What rows are asked for while that query is in effect and nobody searches. */
function rowsQuery(list: QueriedList, operation: QueryOperation) {
  const resolved = listQuery(list, operation, useUser().data)
  delete resolved.groupBy
  return resolved
}

const readRows = ({ service = '', resource = '' }: Schema, query: QueryOperation) =>
  ApiService.fetchItemList<DataRecord[]>(service, resource, query)

/** The first read of a list that is going to show, for `readAhead`. */
export const readFirstRows = (list: QueriedList, operation: QueryOperation) =>
  readRows(list.schema, { ...rowsQuery(list, operation), page: 1, amount: PAGE_SIZE })

/**
 * The rows of a list: read page by page, narrowed by a search in the given fields and by a saved query.
 */
export function useListRows(list: ListSource, searchedFields: Readonly<Ref<string[]>>, place?: ListPlace) {
  const rows = shallowRef<DataRecord[]>([])
  const search = ref(place?.search ?? '')
  const operation = shallowRef(place ? (place.operation ?? list.defaultOperation) : list.startOperation)
  /** What is on its way, and what did not arrive: the list, or a further page of it. */
  const reading = ref<'list' | 'page'>()
  const failed = ref<'list' | 'page'>()
  const pages = ref(0)
  const hasMore = ref(false)
  /** How many rows the query finds, where the service counts them. */
  const total = ref<number>()
  /** The query that the rows answer, without the pages. */
  const query = shallowRef<QueryOperation>()
  const beginRead = useNewestRequest()

  function withSearch(narrowed: QueryOperation) {
    if (!search.value || !searchedFields.value.length) return narrowed
    return narrow(narrowed, searchFilters(search.value, searchedFields.value))
  }

  /** The filter in effect with what is searched for, as people can save it. */
  const filterToSave = computed(() => withSearch(operation.value))

  async function read(what: 'list' | 'page', paging: { page: number; amount: number }) {
    const isCurrent = beginRead()
    reading.value = what
    failed.value = undefined
    try {
      const asked = withSearch(rowsQuery(list, operation.value))
      const answer = await inTime(askUntil(isCurrent.signal, () => readRows(list.schema, { ...asked, ...paging })))
      if (!isCurrent()) return
      query.value = asked
      const received = answer.data
      rows.value = what === 'list' ? received : [...rows.value, ...withoutKnown(received)]
      const end = paging.page * paging.amount
      const count = Number.parseInt(answer.headers['vantrel-total-count'])
      total.value = count || undefined
      // Not every service counts them. Then a page that comes short is the last.
      hasMore.value = Number.isNaN(count) ? received.length === paging.amount : end < count
      pages.value = end / PAGE_SIZE
    } catch (failure) {
      if (!isCurrent()) return
      failed.value = what
      messages.showErrorMessage(failure)
    } finally {
      if (isCurrent()) reading.value = undefined
    }
  }

  /** Leaves out the rows that are there already: a record added meanwhile moves others on to the next page. */
  function withoutKnown(received: DataRecord[]) {
    // Figures stay where they are, and what their schema calls the key is that of the asset: it has many rows.
    if (list.schema.service === 'analytics') return received
    const key = list.schema.entityId ?? ''
    const known = new Set(rows.value.map((row) => row[key]))
    return received.filter((row) => !row[key] || !known.has(row[key]))
  }

  /** Reads anew what is there, so that the person stays at the same place. */
  const refresh = () => read('list', { page: 1, amount: Math.max(pages.value, 1) * PAGE_SIZE })

  /** A list of up to a few hundred rows is printed whole. */
  beforePrinting(async () => {
    if (!hasMore.value || !total.value || total.value > MOST_PRINTED) return
    await read('list', { page: 1, amount: Math.ceil(total.value / PAGE_SIZE) * PAGE_SIZE })
  })

  /** Reads the first page alone. */
  function startOver() {
    pages.value = 0
    return refresh()
  }

  async function loadMore() {
    if (hasMore.value && !reading.value) await read('page', { page: pages.value + 1, amount: PAGE_SIZE })
  }

  function searchFor(text: string) {
    search.value = text
    return startOver()
  }

  /** Null brings back the list's own query. */
  function apply(chosen: QueryOperation | null) {
    operation.value = chosen ? asListed(chosen, list.defaultOperation) : list.defaultOperation
    return startOver()
  }

  // The first read goes beyond the row that the person comes back to, so that it can stand in the middle.
  if (place) pages.value = Math.ceil((place.row + 1) / PAGE_SIZE) + 1
  const firstRead = refresh()

  return {
    rows,
    search,
    operation,
    query,
    reading,
    failed,
    hasMore,
    total,
    firstRead,
    startOver,
    refresh,
    loadMore,
    searchFor,
    apply,
    filterToSave,
  }
}
