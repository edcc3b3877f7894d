import { useApp } from '../../core/stores/app'
import type { DataRecord } from '../../core/types'
import type { BarcodeType } from './BarcodeSymbology'

export interface BarcodeItem {
  type: BarcodeType
  value: string
}

/** A barcode for a label, with the record that the label's texts tell of. */
export interface LabelItem {
  barcodeItem: BarcodeItem
  dataItem: DataRecord
  /** The record's kind, as "WorkRequest". */
  entity: string
}

/** A place on a sheet of labels; rows and columns count from 1. */
export interface SheetPosition {
  /** The kind of sheet. */
  labelTemplateId: number
  row: number
  col: number
}

export interface LabelSheetItem extends LabelItem, SheetPosition {
  /** How many labels in a row. */
  qty: number
}

/** Prints barcodes on labels, as the service lays them out for each kind of record. */
export const printBarcode = {
  printToLabelPrinter(barcodeItem: BarcodeItem, dataItem: DataRecord, entity: string) {
    useApp().print('BarcodePrintLayout', { barcodeItem, dataItem, entity })
  },
  printFromLabelTemplate(items: LabelSheetItem[]) {
    useApp().print('BarcodePrintMultipleLabels', { items })
  },
}
