import type { DataRecord } from '../../core/types'

/** What people call the part of a stock record, once that is there. */
export const stockedPartName = (partInventory?: DataRecord) =>
  partInventory?.part ? `${partInventory.part.manufacturerIdentifier} - ${partInventory.part.description}` : ''
