import { watch } from 'vue'
import { leaveField } from '../../core/browser/leaveField'
import type { DataRecord } from '../../core/types'
import { deepCopy } from '../../core/values'
import { askBeforeLeaving } from '../askBeforeLeaving'
import { typedChanges } from './typedChanges'
import type { DetailsRecord } from './useDetailsRecord'
import type { RecordSaving } from './useRecordSaving'

/** Whoever goes elsewhere is asked first when what they have typed is not saved. */
export function useUnsavedChanges({ item, original }: DetailsRecord, { loading, storing, isWaiting }: RecordSaving) {
  /** The record as the person found it: controls and views fill in some fields by themselves. */
  let found: DataRecord | undefined
  const begin = () => void (found ??= deepCopy(item.value))
  watch(original, (newer) => found && (found = newer))

  /** The person has left a running save to itself. */
  let isLeftAlone = false
  watch(storing, () => (isLeftAlone = false))

  function forget() {
    found = undefined
    isLeftAlone = storing.value
  }

  function hasChanges() {
    if (loading.value || !found) return false
    leaveField()
    return isWaiting() || Object.keys(typedChanges(item.value ?? {}, found)).length > 0
  }
  askBeforeLeaving(hasChanges, forget, () => storing.value && !isLeftAlone)

  return { begin, forget }
}
