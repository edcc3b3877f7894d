import type { Call } from '../../call.ts'
import { plainCard } from '../../definitions/card.ts'
import { schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, number, yesNo } from '../../definitions/kind.ts'
import { stockKeepers } from './storerooms.ts'

/** The form of a stock record, with the account that its first quantity is charged to. */
const describeForm = ({ fleet: { records } }: Call) => ({
  ...schemaOf(records.kindNamed('PartInventory'), records.kinds),
  name: 'add-part-to-partstore',
  properties: schemaOf(records.kindNamed('NewPartInStoreroom'), records.kinds).properties,
})

/** Takes a part into a storeroom, with its levels, places, accounts and codes. */
export const newStock: Feature = {
  kinds: [
    // Nothing is kept of these: they are forms.
    kind('NewPartInStoreroom', 'inventory', 'newPartsInStoreroom', {
      fields: {
        partStoreId: lookUp('Storeroom', 'PartStore', { required: true, control: { readonly: true } }),
        partId: lookUp('Part', 'Part', { required: true }),
        quantity: number('Quantity', { control: { min: 0 } }),
        glAccountId: lookUp('GL Account', 'GlAccount', { within: 'partStore.site.organizationalUnitId' }),
        isStocked: yesNo('Stocked'),
        hasMonthlyRestockLimits: yesNo('Monthly Stocking Levels'),
      },
    }),
  ],
  cards: [
    plainCard('add-part-to-partstore-wizard', 'Add Part to Storeroom', 'Wizard', {
      for: [...stockKeepers, 'administrator'],
      view: () => ({
        name: 'Wizard',
        title: 'Add Part to Storeroom',
        type: 'NONE',
        wizardName: 'add-part-to-storeroom-wizard',
      }),
    }),
  ],
  actions: { 'GET uimanagement/schema/add-part-to-partstore': describeForm },
  fillLast({ add, kindNamed }) {
    const { entityId } = kindNamed('PartInventory')
    add('CustomIdentifier', { customIdentifierName: 'Shelf Barcode', entityId })
  },
}
