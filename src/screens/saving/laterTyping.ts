import { nextTick } from 'vue'
import type { DataRecord } from '../../core/types'
import { deepCopy } from '../../core/values'
import { typedChanges } from './typedChanges'

interface Edited {
  item: () => DataRecord
  /** The record as it was read last, which may be after Save was pressed. */
  original: () => DataRecord
}

/**
 * What the person types while a Save is still at work is for the next one: half a number would be stored. Fields and blocks
 * also write into the record then, as the id of a picture: that belongs to this Save.
 */
export function createLaterTyping({ item, original }: Edited) {
  /** How many saves are at work: one may begin another, or wait for it. */
  let saves = 0
  let before: DataRecord = {}
  /** The fields that have been typed into since, each with what the person had changed before that. */
  const later = new Map<string, DataRecord>()

  function remember() {
    if (saves) before = deepCopy(item())
  }

  async function notice() {
    if (!saves) return
    const [found, typed] = [before, typedChanges(before, original())]
    // Views work out some fields from what is typed.
    await nextTick()
    for (const name of Object.keys(typedChanges(item(), found))) if (!later.has(name)) later.set(name, typed)
  }

  return {
    /** Stands around the fields, as `v-bind="watched"`. A text reaches the record with `change`, before `focusout`. */
    watched: {
      onInputCapture: remember,
      onChangeCapture: remember,
      onFocusoutCapture: remember,
      onInput: notice,
      onChange: notice,
      onFocusout: notice,
    },
    begin() {
      if (saves++ === 0) later.clear()
    },
    end: () => void saves--,
    /** The record as it stood when Save was pressed, with what has been worked out for it since. */
    takeBack(record: DataRecord): DataRecord {
      const valueOf = ([name, typed]: [string, DataRecord]) => [name, (name in typed ? typed : original())[name]]
      return { ...record, ...Object.fromEntries([...later].map(valueOf)) }
    },
  }
}
