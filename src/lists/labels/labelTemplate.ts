/*
 * Finds the template for a barcode label and works out the texts beside the barcode. readLabel
 * asks the service by the kind of record and the family of the barcode, and refuses a template
 * that has no place for it. labelTexts then pairs places and display values by position alone, so
 * that the order of both lists matters.
 */
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { date, valueText } from '../../core/formats'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import { getObjectProperty } from '../../core/values'
import { BarcodeSymbology } from '../../widgets/barcode/BarcodeSymbology'
import type { LabelItem } from '../../widgets/barcode/printBarcode'

/**
 * One entry of text: for entityProperty the value is a path into the record, for text it is a
 * pattern with paths in it. Other types give an empty text.
 */
interface DisplayValue {
  type: string
  value?: string | null
}

interface LayoutItem {
  type: string
  /** CSS lengths. */
  position: {
    x: string
    y: string
    width: string
    height: string
    alignment?: { horizontal?: 'left' | 'center' | 'right'; vertical?: 'top' | 'middle' | 'bottom' }
  }
  style?: { 'font-family'?: string; 'font-size'?: string; 'font-weight'?: string } | null
}

/** How the labels of one kind of record look, and what stands on them. */
export interface BarcodeLabelTemplate {
  barcodeEntityDisplayValue: { displayValues: DisplayValue[] }
  barcodeLabelLayout: { layoutItems: LayoutItem[] }
}

const isBarcode = ({ type }: LayoutItem) => type === 'barcode'

export const barcodePlace = ({ barcodeLabelLayout }: BarcodeLabelTemplate) =>
  barcodeLabelLayout.layoutItems.find(isBarcode)?.position

/** Adds the template of the label: square codes and bars have layouts of their own. Rejects when there is none. */
export async function readLabel<Item extends LabelItem>(item: Item) {
  const { barcodeItem, entity } = item
  const { entityId } = await useEntities().requireEntity({ entityName: `Vantrel.${entity}` })
  const family = new BarcodeSymbology(barcodeItem.type).is1D ? '1D' : '2D'
  const { data } = await ApiService.fetchItemList<BarcodeLabelTemplate[]>('barcodes', 'barcodelabeltemplates', {
    filter: allOf(equals('barcodeEntityDisplayValue.entityId', entityId), {
      field: 'barcodeLabelLayout.layoutName',
      operator: 'contains',
      value: family,
    }),
    expands: [{ name: 'BarcodeEntityDisplayValue' }, { name: 'BarcodeLabelLayout' }],
  })
  // The first template found is taken. An empty answer leaves this undefined, which is refused
  // like a layout without a barcode.
  const [template] = data
  if (!template || !barcodePlace(template)) throw new Error('There is no label template for this barcode.')
  return { ...item, template }
}

function textAt(record: DataRecord, path: string) {
  const value = getObjectProperty(record, path)
  // Without the fallback, String() would print the word undefined or null where there is no text.
  return String((value instanceof Date ? date(value) : valueText(value)) ?? '')
}

function textOf({ type, value }: DisplayValue, record: DataRecord) {
  if (type === 'entityProperty') return textAt(record, value ?? '')
  // Replaces what stands between ${ and the next }: 'Bay ${site.name}' becomes 'Bay Yard' for a
  // site of that name. Since a function gives the replacement, a $ in the text of the record is
  // kept as it is.
  if (type === 'text') return (value ?? '').replace(/\$\{([^}]*)\}/g, (_, path: string) => textAt(record, path))
  return ''
}

/** What stands beside the barcode: the places of the layout take the texts in their order. */
export function labelTexts(
  { barcodeLabelLayout, barcodeEntityDisplayValue }: BarcodeLabelTemplate,
  record: DataRecord,
) {
  const { displayValues } = barcodeEntityDisplayValue
  return barcodeLabelLayout.layoutItems
    .filter((item) => !isBarcode(item))
    .map(({ position, style }, index) => {
      // The index counts places without the barcode: in text, barcode, text the last one is 1 and
      // takes the second entry. Places past the last entry stay empty.
      const shown = displayValues[index]
      return { position, style, text: shown ? textOf(shown, record) : '' }
    })
}
