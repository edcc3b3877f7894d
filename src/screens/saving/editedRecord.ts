import type { Ref } from 'vue'
import type { Schema } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import { deepCopy } from '../../core/values'
import { createOthersChanges } from './othersChanges'
import { typedChanges } from './typedChanges'

/** For an editor with a Save of its own: keeps its stored record up to date without losing what the person types. */
export function createEditedRecord(item: Ref<DataRecord | undefined>, schema: () => Schema | undefined) {
  let known: DataRecord = {}
  const typed = (newer = known) => typedChanges(item.value ?? {}, known, newer)
  const others = createOthersChanges({ schema, known: () => known, typed })

  /** Shows the record as it is stored, with what the person has changed laid over it. */
  function show(stored: DataRecord, changes: DataRecord = {}) {
    known = deepCopy(stored)
    item.value = { ...deepCopy(stored), ...changes }
  }

  async function take(reading: Promise<DataRecord>) {
    const stored = await reading
    if (others.notice(stored)) show(stored, typed(stored))
  }

  return {
    show,
    /** For a newer reading that nobody has asked for, be it only of a part. */
    showNewer(part: DataRecord) {
      const stored = { ...known, ...part }
      show(stored, typed(stored))
    },
    /** Gives up what the person has changed. */
    undo: () => show(known),
    /** What the person has changed. */
    changes: () => typed(),
    /** Before the record is sent. */
    catchUp: (readAnew: () => Promise<DataRecord>) => others.takeOver(() => take(readAnew())),
  }
}
