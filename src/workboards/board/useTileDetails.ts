import { shallowReactive } from 'vue'
import { inTime } from '../../core/inTime'
import type { DataRecord } from '../../core/types'
import type { PlacedTile } from './drops'

/** What tiles don't bring along is read when somebody looks at them: hundreds may stand on a board. */
export function useTileDetails() {
  const known = shallowReactive(new WeakMap<DataRecord, DataRecord>())
  const failed = shallowReactive(new WeakSet<DataRecord>())
  /** Records whose details are known, or on their way. */
  let upToDate = new WeakSet<DataRecord>()

  async function readDetails({ column, record }: PlacedTile) {
    const read = column.tile?.readDetails
    if (!read || upToDate.has(record)) return
    upToDate.add(record)
    failed.delete(record)
    try {
      known.set(record, await inTime(read(record)))
    } catch (failure) {
      // The next look tries again.
      upToDate.delete(record)
      failed.add(record)
      console.error(failure)
    }
  }

  return {
    detailsOf: (record: DataRecord) => known.get(record),
    /** Whether the details could not be read: nobody waits for them any more. */
    areLost: (record: DataRecord) => failed.has(record),
    readDetails,
    /** The details are read anew when somebody looks again, and stay until then. */
    outdateDetails: () => void (upToDate = new WeakSet()),
  }
}
