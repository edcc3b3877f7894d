import { inject, watchEffect } from 'vue'
import { fieldCellKey } from '../core/contexts'

/**
 * Says at the field why its entry can't be stored, and keeps the form from being saved until it is mended. What a record
 * has held before stands: nobody who changes something else must mend it first.
 */
export function useEntryFault(entry: () => unknown, faultOf: () => string | undefined) {
  const cell = inject(fieldCellKey, undefined)
  const given = entry()
  watchEffect(() => {
    if (cell) cell.fault = entry() === given ? undefined : faultOf()
  })
}
