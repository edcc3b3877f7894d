import { type Call, parameter } from '../../call.ts'
import { dispositionId } from '../../dispositions.ts'
import { existing } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { list } from '../../resources.ts'
import { stateOf } from '../accounting/workCosts.ts'

/** What stands in one row of a board, by the names of its lists. */
type Tiles = Record<string, Row[]>

/** A board over records of one kind: those with something on it, page by page. */
export const boardOf = (name: string, expands: string[], tilesOf: (row: Row, call: Call) => Tiles) => {
  const page = (call: Call) => {
    const rows = call.fleet.records.all(name).flatMap((row): Row[] => {
      const tiles = tilesOf(row, call)
      return Object.values(tiles).some((some) => some.length) ? [{ ...row, ...tiles }] : []
    })
    return list(name, { ...call, query: { ...call.query, expands } }, rows)
  }
  /** Whoever moves something gets to see the board as it is then. */
  const after = (move: (call: Call) => unknown) => (call: Call) => {
    move(call)
    return page(call)
  }
  return { page, after }
}

type Update = (call: Call) => unknown

/** Takes the record that the address names on to a disposition, by what its own screen does then. */
export const moveTo = (name: string, dispositionName: string, update: Update) => (call: Call) => {
  const { records } = call.fleet
  const { key, title } = records.kindNamed(name)
  const id = parameter(call, key)
  if (stateOf(records, existing(name, id, call)).status !== 'Open') {
    throw new Refusal(400, `This ${title} is closed already.`)
  }
  update({ ...call, place: { id: String(id) }, body: { dispositionId: dispositionId(records, name, dispositionName) } })
}
