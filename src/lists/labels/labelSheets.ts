import type { LabelSheetItem } from '../../widgets/barcode/printBarcode'

/** The sheets of labels that can be bought, by their makers' names. */
export const labelSheets = [{ id: 1, name: 'Avery Label 5161', pageSize: 'LTR', maxCols: 2, maxRows: 10 }]

/** How many labels a sheet holds. */
const [{ maxCols, maxRows }] = labelSheets

/**
 * The labels of a sheet, row by row, with nothing where none is printed. Where two are meant for one place, the one that
 * begins further down gets it. What no longer fits is left out.
 */
export function placeOnSheet<Item extends Pick<LabelSheetItem, 'row' | 'col' | 'qty'>>(items: Item[]) {
  const places = Array.from<Item | undefined>({ length: maxCols * maxRows })
  for (const item of [...items].sort((one, other) => one.row - other.row || one.col - other.col)) {
    const first = (item.row - 1) * maxCols + item.col - 1
    places.fill(item, first, first + item.qty)
  }
  return places
}
