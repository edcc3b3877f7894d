import { inject } from 'vue'
import { detailsScreenKey } from '../../core/contexts'
import type { DataRecord } from '../../core/types'

/** Adds to the record what a view has read or worked out, which is not what the person has typed. */
export function useFillIn(item: () => DataRecord) {
  const screen = inject(detailsScreenKey, undefined)
  return (values: DataRecord) => {
    if (screen) screen.fillIn(values)
    else Object.assign(item(), values)
  }
}
