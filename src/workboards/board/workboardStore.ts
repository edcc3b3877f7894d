import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { allOf, createDefaultFilter, equals } from '../../core/api/query'
import { LostAnswer, withAdvice } from '../../core/api/LostAnswer'
import { inTime } from '../../core/inTime'
import { createLastLook } from '../../core/lastLook'
import { Warning } from '../../core/messages'
import { createPoller } from '../../core/poller'
import { useAuth } from '../../core/stores/auth'
import type { ApiResponse, DataRecord, QueryOperation } from '../../core/types'
import { useNewestRequest } from '../../core/useNewestRequest'
import type { BoardKind } from './boardKind'

type Answer = ApiResponse<DataRecord[]>

const AFTER_FAILURE = 30_000

const firstPage = (): QueryOperation => ({ page: 1, amount: 10, filter: createDefaultFilter(), orderBy: [] })

interface Source {
  read: (operation: QueryOperation) => Promise<Answer>
  /** Milliseconds until the board is read again by itself. */
  every: number
}

/** The store of a board: its page of rows, and the query that they answer. It reads for as long as the board is open. */
export const workboardStore = (name: string, kind: BoardKind, { read, every }: Source) =>
  defineStore(name, () => {
    /** Nothing until they have been read, nor when nobody knows how they are now. */
    const rows = shallowRef<DataRecord[]>()
    const total = ref(0)
    const operation = shallowRef(firstPage())
    /** The person waits for rows. */
    const loading = ref(false)
    /** What the rows answer, unless a drop may have changed them. */
    let answered: QueryOperation | undefined
    let isOpen = false
    /** The drop that is on its way: there is one at a time. */
    let dropping: Promise<unknown> | undefined
    const beginRequest = useNewestRequest()

    const poller = createPoller(
      async (stopped) => {
        const asked = operation.value
        const answer = await read(asked)
        if (!stopped.aborted) take(answer, asked)
      },
      { every, afterFailure: AFTER_FAILURE },
    )
    useAuth().atSignOut(close)

    function take({ data, headers }: Answer, asked: QueryOperation) {
      answered = asked
      const held = new Map(rows.value?.map((row) => [row[kind.rowKey], row]))
      // A row that is still the same stays itself, so that nothing of it is drawn anew.
      rows.value = data.map((row) => {
        const before = held.get(row[kind.rowKey])
        return before && JSON.stringify(before) === JSON.stringify(row) ? before : row
      })
      total.value = Number.parseInt(headers['vantrel-total-count']) || data.length
      // The last work on the last page may have been done.
      const { page = 1, amount = 1 } = operation.value
      const lastPage = Math.ceil(total.value / amount)
      if (!data.length && lastPage && lastPage < page) setPage(lastPage).catch(console.error)
    }

    /** Only the newest answer counts, and none that was asked for before. The poll goes on from there. */
    async function ask(request: () => Promise<Answer>) {
      poller.stop()
      const isCurrent = beginRequest()
      loading.value = true
      const asked = operation.value
      let pause = AFTER_FAILURE
      try {
        const answer = await request()
        pause = every
        if (isCurrent()) take(answer, asked)
      } finally {
        if (isCurrent()) {
          loading.value = false
          // The rows answer another question, or may be wrong by now.
          if (answered !== asked) rows.value = undefined
          poller.start(pause)
        }
      }
    }

    /** Rejects with the failure, as the others do that the person asks for. */
    async function refresh() {
      // What is read before the end of a drop may not know of it.
      await dropping
      if (isOpen) await ask(() => inTime(read(operation.value)))
    }

    function setOperation({ amount, filter, orderBy }: QueryOperation) {
      operation.value = { page: 1, amount, filter, orderBy }
      return refresh()
    }

    function setPage(page: number, amount = operation.value.amount) {
      operation.value = { ...operation.value, page, amount }
      return refresh()
    }

    const look = createLastLook()

    /**
     * Does nothing while another one is on its way. A colleague may have moved on what the person sees in a row: `isThere`
     * tells from new rows whether that still stands where it did. If not, they show, and nothing is sent.
     */
    async function drop(
      request: (operation: QueryOperation) => Promise<Answer>,
      row: DataRecord,
      isThere: (rows: DataRecord[]) => boolean,
    ) {
      if (dropping) return
      const { value: shown } = operation
      let hasMoved = false
      const asked = ask(async () => {
        const now = await look(async () => {
          const page = await read(shown)
          if (isThere(page.data)) return page
          // Work that has come or gone above takes rows to another page.
          const alone = await read({ ...firstPage(), filter: allOf(equals(kind.rowKey, row[kind.rowKey])) })
          return isThere(alone.data) ? alone : page
        })
        hasMoved = Boolean(now && !isThere(now.data))
        return now && hasMoved ? now : inTime(request(shown))
      })
      dropping = asked.catch(() => {}).finally(() => (dropping = undefined))
      try {
        await asked
      } catch (failure) {
        if (failure instanceof LostAnswer) {
          // A tile that has gone on must not be moved again from its old place.
          answered = undefined
          refresh().catch(console.error)
        } else if (isOpen) {
          // Whoever has heard that it was refused moves on at once.
          poller.start()
        }
        throw withAdvice(failure, 'Please look on the board before you try again.')
      }
      if (hasMoved) throw new Warning('Others have moved this meanwhile. The board shows where it stands now.')
    }

    /** Begins where the person has left the board, if they come back. */
    function open(left = firstPage()) {
      isOpen = true
      loading.value = true
      operation.value = left
      return refresh()
    }

    function close() {
      isOpen = false
      poller.stop()
      beginRequest()
      loading.value = false
      rows.value = undefined
    }

    return { rows, total, operation, loading, refresh, setOperation, setPage, drop, open, close }
  })

export type WorkboardStore = ReturnType<ReturnType<typeof workboardStore>>
