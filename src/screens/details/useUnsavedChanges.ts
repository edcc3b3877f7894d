import { type Ref, watch } from 'vue'
import { leaveField } from '../../core/browser/leaveField'
import type { DataRecord } from '../../core/types'
import { deepCopy } from '../../core/values'
import { askBeforeLeaving } from '../askBeforeLeaving'
import { typedChanges } from './typedChanges'

interface Edited {
  item: Readonly<Ref<DataRecord | undefined>>
  /** As it was read, where that happens again while it shows. */
  original?: Readonly<Ref<DataRecord>>
}

/** Whoever goes elsewhere is asked first when what they have typed is not saved. */
export function useUnsavedChanges(
  { item, original }: Edited,
  { loading, isWaiting }: { loading: Readonly<Ref<boolean>>; isWaiting: () => boolean },
) {
  /** The record as the person found it: controls and views fill in some fields by themselves. */
  let found: DataRecord | undefined
  const begin = () => void (found ??= deepCopy(item.value))
  const forget = () => void (found = undefined)
  if (original) watch(original, (newer) => found && (found = newer))

  function hasChanges() {
    if (loading.value || !found) return false
    leaveField()
    return isWaiting() || Object.keys(typedChanges(item.value ?? {}, found)).length > 0
  }
  askBeforeLeaving(hasChanges, forget)

  return { begin, forget }
}
