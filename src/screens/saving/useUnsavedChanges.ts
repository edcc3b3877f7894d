import { type Ref, watch } from 'vue'
import { leaveField } from '../../core/browser/leaveField'
import type { DataRecord } from '../../core/types'
import { deepCopy } from '../../core/values'
import { askBeforeLeaving } from './askBeforeLeaving'
import { typedChanges } from './typedChanges'

interface Edited {
  item: Readonly<Ref<DataRecord | undefined>>
  /** As it was read, where that happens again while it shows. */
  original?: Readonly<Ref<DataRecord | undefined>>
}

interface Saving {
  /** Nothing can be typed. */
  loading?: Readonly<Ref<boolean>>
  /** The record is on its way to the service. */
  storing?: Readonly<Ref<boolean>>
  /** Whether fields hold what it lacks: they are still at work on that, or it can't be stored as it stands. */
  isUnfinished?: () => boolean
}

/** Whoever goes elsewhere is asked first when what they have typed is not saved. */
export function useUnsavedChanges({ item, original }: Edited, { loading, storing, isUnfinished }: Saving = {}) {
  /** The record as the person found it: controls and views fill in some fields by themselves. */
  let found: DataRecord | undefined
  const begin = () => void (found ??= deepCopy(item.value))
  if (original) watch(original, (newer) => found && newer && (found = newer))

  function fillIn(values: DataRecord) {
    for (const record of [item.value, original?.value, found]) if (record) Object.assign(record, values)
  }

  /** The person has left a running save to itself. */
  let isLeftAlone = false
  const isStoring = () => Boolean(storing?.value)
  watch(isStoring, () => (isLeftAlone = false))

  function forget() {
    found = undefined
    isLeftAlone = isStoring()
  }

  function hasChanges() {
    if (loading?.value || !found) return false
    leaveField()
    return isUnfinished?.() || Object.keys(typedChanges(item.value ?? {}, found)).length > 0
  }
  const isSaving = () => isStoring() && !isLeftAlone
  const mayLeave = askBeforeLeaving(hasChanges, forget, isSaving, undefined, () => Boolean(loading?.value))

  /**
   * Stands around the fields, as `v-bind="guarded"`: whatever people do there begins with one of these. The focus is no
   * sign of them: a new record puts it into its first field while others are still being filled in.
   */
  const guarded = {
    onPointerdownCapture: begin,
    onClickCapture: begin,
    onKeydownCapture: begin,
    onInputCapture: begin,
    onDragenterCapture: begin,
  }

  return { begin, guarded, fillIn, forget, hasChanges, mayLeave }
}
