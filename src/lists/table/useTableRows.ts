import { computed, ref, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import type { RecordGroup } from '../../core/api/getList'
import { askUntil } from '../../core/api/whoAsks'
import { beforePrinting } from '../../core/browser/printing'
import { inTime } from '../../core/inTime'
import { messages } from '../../core/messages'
import { useUser } from '../../core/stores/user'
import type { ApiResponse, DataRecord, QueryOperation } from '../../core/types'
import { useNewestRequest } from '../../core/useNewestRequest'
import { groupTitle } from '../../screens/rows/groupTitle'
import type { ListPlace } from '../../screens/rows/listPlace'
import { GridGroup, type GridRow, UNREAD } from '../../widgets/grid/gridColumn'
import { MOST_PRINTED } from '../../widgets/grid/printedPart'
import { listQuery, type QueriedList } from '../listQuery'
import { groupTotals } from './groupTotals'

const ROWS_PER_PAGE = 100
/** Each group brings all of its rows. */
const GROUPS_PER_PAGE = 5

interface TableSource extends QueriedList {
  readonly defaultOperation: QueryOperation
  readonly startOperation?: QueryOperation
  readonly data?: DataRecord[]
  readonly fetchUrl?: string
  readonly prepareRows?: (fetched: DataRecord[]) => DataRecord[]
}

/**
 * The rows of a table, each at its place in the whole list. A page is read when it comes into sight: the scroll bar
 * leads everywhere at once, and nothing is read that nobody looks at.
 */
export function useTableRows(
  table: TableSource,
  onFetched: (records: DataRecord[], count?: number) => void,
  place?: ListPlace,
) {
  const user = useUser()

  const rows = shallowRef<GridRow[]>([])
  /** The records that came last, without their groups. */
  const newest = shallowRef<DataRecord[]>([])
  const isCounted = ref(true)
  /** The last row stands for all that are still to come, where the service doesn't count them. */
  const isOpenEnded = computed(() => !isCounted.value && rows.value.at(-1) === UNREAD)
  /** The query that the rows answer, without the pages. */
  const answered = shallowRef<QueryOperation>()
  const operation = shallowRef(place?.operation ?? table.startOperation ?? table.defaultOperation)
  const shownOperation = shallowRef<QueryOperation>()
  /** The rows are still those of another filter, order or grouping. */
  const isOutdated = computed(() => !table.data && shownOperation.value !== operation.value)
  /** The list is read anew; what was there still shows. */
  const isReading = ref(false)
  /** What did not arrive: the list, or further rows of it. */
  const failed = ref<'list' | 'page'>()

  const beginList = useNewestRequest()
  let isCurrent = beginList()
  /** The pages that were asked for. */
  let pages = new Set<number>()
  let shown = { first: place?.row ?? 0, last: place?.row ?? 0 }

  const pageSize = () => (operation.value.groupBy?.length ? GROUPS_PER_PAGE : ROWS_PER_PAGE)
  const pageOf = (row: number) => Math.floor(row / pageSize()) + 1

  const prepare = (fetched: DataRecord[]) => table.prepareRows?.(fetched) ?? fetched

  function request(query: QueryOperation): Promise<ApiResponse> {
    const { service = '', resource = '' } = table.schema
    return table.fetchUrl
      ? ApiService.getList(table.fetchUrl, query)
      : ApiService.fetchItemList(service, resource, query)
  }

  /** A page of the list that `isCurrent`, or the first that is seen of a new one. */
  async function read(what: 'list' | 'page', page: number) {
    const isWanted = isCurrent
    pages.add(page)
    failed.value = undefined
    try {
      const { groupBy = [] } = operation.value
      const start = (page - 1) * pageSize()
      const query = listQuery(table, operation.value, user.data)
      const { data, headers } = await inTime(
        askUntil(isWanted.signal, () => request({ ...query, page, amount: pageSize() })),
      )
      if (!isWanted()) return
      answered.value = query
      shownOperation.value = operation.value

      const toGroup = (group: RecordGroup) =>
        new GridGroup(
          groupTitle(group.key, groupBy, table.schema),
          prepare(group.items),
          groupTotals(group, groupBy, table.schema),
        )
      const received: GridRow[] = groupBy.length ? data.map(toGroup) : prepare(data)
      newest.value = received.flatMap((row) => (row instanceof GridGroup ? row.rows : [row]))
      const known = what === 'list' ? [] : rows.value
      const end = start + received.length
      const counted = Number.parseInt(headers['vantrel-total-count'])
      isCounted.value = !Number.isNaN(counted)
      const total = counted || (received.length === pageSize() ? Math.max(end + 1, known.length) : end)
      rows.value = Array.from({ length: total }, (_, place) => received[place - start] ?? known[place] ?? UNREAD)
      const records = groupBy.length ? data.flatMap(({ items }: RecordGroup) => items) : data
      const isWhole = received.length === total
      onFetched(records, isWhole ? records.length : groupBy.length || !isCounted.value ? undefined : total)
    } catch (failure) {
      if (!isWanted()) return
      pages.delete(page)
      failed.value = what
      messages.showErrorMessage(failure)
    }
  }

  /** Reads the list anew, from where the person is. */
  async function refresh() {
    const isWanted = (isCurrent = beginList())
    pages = new Set()
    isReading.value = true
    await read('list', pageOf(shown.first))
    if (!isWanted()) return
    isReading.value = false
    showRows(shown.first, shown.last)
  }

  /** Reads the rows that are in sight, as its host tells. */
  function showRows(first: number, last: number) {
    shown = { first, last }
    void readThrough(first, last)
  }

  async function readThrough(first: number, last: number) {
    // The rows that are there belong to the list before.
    if (isReading.value || failed.value === 'list') return
    const [start, end] = [first, Math.min(last, rows.value.length - 1)].map(pageOf)
    const wanted = Array.from({ length: end - start + 1 }, (_, index) => start + index)
    await Promise.all(wanted.filter((page) => !pages.has(page)).map((page) => read('page', page)))
  }
  beforePrinting(async () => {
    if (rows.value.length <= MOST_PRINTED) await readThrough(0, MOST_PRINTED)
  })

  async function apply(query: QueryOperation) {
    operation.value = query
    if (table.data) return
    shown = { first: 0, last: 0 }
    await refresh()
  }

  return {
    rows,
    newest,
    isOpenEnded,
    operation,
    query: answered,
    isOutdated,
    isReading,
    failed,
    refresh,
    showRows,
    apply,
  }
}
