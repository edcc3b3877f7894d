/*
 * Defines label layouts, the values to print for a kind of record, the templates that pair the
 * two, and custom identifiers with their values. Seeding adds the layouts first because templates
 * need their ids, then one set of display values for each kind in texts and a template for each
 * layout with it. Custom identifiers come last and get values on the first two assets, so assets
 * must be there before fill runs.
 */
import type { Feature } from '../../definitions/feature.ts'
import { everyone, kind, referTo, text } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'

/**
 * Takes plain numbers in inches. The barcode at box(0.15, 0.34, 3.7, 0.4) reaches from 0.15 to
 * 3.85 across and from 0.34 to 0.74 down, which ends just above the text that starts at 0.76.
 */
const box = (x: number, y: number, width: number, height: number, horizontal = 'left') => ({
  x: `${x}in`,
  y: `${y}in`,
  width: `${width}in`,
  height: `${height}in`,
  alignment: { horizontal, vertical: 'middle' },
})
const heading = { 'font-family': 'Arial, sans-serif', 'font-size': '12pt', 'font-weight': 'bold' }

/** Three texts and the barcode: bars below, square codes at the side. */
const layouts = {
  'Address Label 1D': [
    { type: 'text', position: box(0.15, 0.06, 2.2, 0.24), style: heading },
    { type: 'entityProperty', position: box(2.4, 0.06, 1.45, 0.24, 'right') },
    { type: 'barcode', position: box(0.15, 0.34, 3.7, 0.4) },
    { type: 'text', position: box(0.15, 0.76, 3.7, 0.18, 'center') },
  ],
  'Address Label 2D': [
    { type: 'barcode', position: box(0.1, 0.1, 0.8, 0.8) },
    { type: 'text', position: box(1.1, 0.1, 2.75, 0.26), style: heading },
    { type: 'entityProperty', position: box(1.1, 0.38, 2.75, 0.2) },
    { type: 'text', position: box(1.1, 0.64, 2.75, 0.2) },
  ],
}

/** What stands on the labels of each kind of record. */
const texts = {
  Asset: ['${primaryAssetIdentifier} ${name}', 'modelYear', '${manufacturerName} ${modelName}'],
  Part: ['${manufacturerIdentifier}', 'manufacturer.name', '${description}'],
  VehicleIntake: ['${intakeNumber}', 'received', '${manufacturerName} ${modelName}'],
}

const identifiers = ['Engine Number', 'Former Fleet Number', 'Fuel Card']

const fill = ({ add, all, kindNamed }: Records) => {
  const layoutIds = Object.entries(layouts).map(
    ([layoutName, layoutItems]) => add('BarcodeLabelLayout', { layoutName, layoutItems }).barcodeLabelLayoutId,
  )
  for (const [name, [first, property, last]] of Object.entries(texts)) {
    // Text, property, text is also the order of the items in both layouts once the barcode is left
    // out. The placeholders in texts stand in single quotes, so they are stored as written and not
    // filled in here.
    const displayValues = [
      { type: 'text', value: first },
      { type: 'entityProperty', value: property },
      { type: 'text', value: last },
    ]
    const { entityId } = kindNamed(name)
    const { barcodeEntityDisplayValueId } = add('BarcodeEntityDisplayValue', { entityId, displayValues })
    // Three kinds with two layouts make six templates.
    for (const barcodeLabelLayoutId of layoutIds) {
      add('BarcodeLabelTemplate', { barcodeEntityDisplayValueId, barcodeLabelLayoutId })
    }
  }

  const { entityId } = kindNamed('Asset')
  const ids = identifiers.map(
    (customIdentifierName) => add('CustomIdentifier', { customIdentifierName, entityId }).customIdentifierId,
  )
  for (const { assetId, primaryAssetIdentifier } of all('Asset').slice(0, 2)) {
    // Index 0 is the engine number and index 1 the former fleet number: an asset 2203 would get
    // E7220344C and F-1303. The subtraction needs an identifier that is a number, or the value
    // becomes F-NaN.
    ids.slice(0, 2).forEach((customIdentifierId, index) =>
      add('InstanceCustomIdentifierFieldValue', {
        customIdentifierId,
        referencedEntityId: assetId,
        value: index ? `F-${Number(primaryAssetIdentifier) - 900}` : `E7${primaryAssetIdentifier}44C`,
      }),
    )
  }
}

/** How records are marked in the yard and in the storeroom: printed labels, and the numbers that others know them by. */
export const labels: Feature = {
  kinds: [
    kind('BarcodeLabelLayout', 'barcodes', 'barcodeLabelLayouts'),
    kind('BarcodeEntityDisplayValue', 'barcodes', 'barcodeEntityDisplayValues', { references: referTo('Entity') }),
    kind('BarcodeLabelTemplate', 'barcodes', 'barcodeLabelTemplates', {
      references: referTo('BarcodeEntityDisplayValue', 'BarcodeLabelLayout'),
    }),
    kind('CustomIdentifier', 'entities', 'customIdentifiers', {
      shownBy: ['customIdentifierName'],
      references: referTo('Entity'),
    }),
    kind('InstanceCustomIdentifierFieldValue', 'entities', 'instanceCustomIdentifierFieldValues', {
      references: referTo('CustomIdentifier'),
      may: { create: everyone },
      fields: { value: text('Value', { required: true }) },
    }),
  ],
  fill,
}
