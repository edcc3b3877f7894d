import { useState } from '../../core/stores/state'
import type { DataRecord } from '../../core/types'

/** Whether the receipt's disposition, as it is chosen, ends it. */
export function isClosed({ dispositionId, disposition }: DataRecord) {
  const known = useState()
    .dispositions('PurchaseReceipt')
    .find((one) => one.dispositionId === dispositionId)
  return (known ?? disposition)?.status?.name === 'Closed'
}
