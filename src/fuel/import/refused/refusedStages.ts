import { corrections, type RowKind, wrongFields } from './refusedRows'
import { isLookedUp } from './stageColumns'

/**
 * Rows of a file that make no sense. A name that leads to nothing gives way to a choice: it stands in `refused`, and goes
 * back unless something else is chosen.
 */
export const refusedStages: RowKind = {
  unpack(came) {
    const names = wrongFields(came).filter(isLookedUp)
    const refused = Object.fromEntries(names.map((name) => [name, came[name]]))
    return { ...came, ...Object.fromEntries(names.map((name) => [name, null])), refused }
  },
  pack: (came, row) => ({ ...came, ...corrections(row, refusedStages.unpack(came)) }),
}
