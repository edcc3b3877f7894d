import { listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { schemaOf } from '../../definitions/describe.ts'
import { kind, kindNamed, lookUp, money, number, referTo, type Sources, text } from '../../definitions/kind.ts'
import { inCents } from '../../inCents.ts'
import { stockKeepers } from './storerooms.ts'

const methods = { average: 'Average', fifo: 'FIFO', lifo: 'LIFO' }

/** What comes on top of the price of one, as a share of it. */
const shares = { Freight: 0.04, Other: 0, Taxes: 0.07 }

/** The costs of one, and what all that are there have cost. */
const costsOf = (method: string, cost: number, quantity: number) => {
  const extras = Object.values(shares).map((share) => inCents(cost * share))
  const total = extras.reduce((sum, extra) => sum + extra, cost) * quantity
  return {
    [`${method}Cost`]: cost,
    [`${method}FreightCost`]: extras[0],
    [`${method}OtherCost`]: extras[1],
    [`${method}Taxes`]: extras[2],
    [`${method}TotalCost`]: inCents(total),
  }
}

const partsInStoreroom = ({ all, find }: Sources) =>
  all('PartInventory').map((stock) => {
    const part = find('Part', stock.partId)
    const costs = Object.keys(methods).map((method) =>
      costsOf(method, Number(stock[`${method}Cost`]), Number(stock.quantity)),
    )
    return {
      ...stock,
      partNumber: part?.manufacturerIdentifier,
      partDescription: part?.description,
      manufacturer: find('Manufacturer', part?.manufacturerId)?.name,
      ...Object.assign({}, ...costs),
    }
  })

const costFields = Object.fromEntries(
  Object.entries(methods).flatMap(([method, name]) => [
    [`${method}Cost`, money(`${name} Cost`)],
    [`${method}FreightCost`, money(`${name} Freight`)],
    [`${method}OtherCost`, money(`${name} Other Costs`)],
    [`${method}Taxes`, money(`${name} Taxes`)],
    [`${method}TotalCost`, money(`${name} Total`, { column: true })],
  ]),
)

const shelves = listCard({
  name: 'quantities-on-hand-list',
  title: 'Quantities on Hand',
  for: [...stockKeepers, 'administrator'],
  icon: 'parts',
  lists: 'PartInStoreroom',
  details: 'part-adjustment',
  rows: [['partNumber'], ['partDescription'], ['partStore.name', 'partStore.site.name', 'Quantity: quantity']],
  orderBy: 'partNumber',
  actions: [{ action: 'PartAdjustmentForm', icon: 'edit' }],
  canAdd: false,
})

/** What is on the shelves, with its part and what it has cost. */
export const stockFigures: Feature = {
  kinds: [
    kind('PartInStoreroom', 'analytics', 'partsInStoreroom', {
      schema: 'part-inventory-by-storeroom',
      key: 'partInventoryId',
      figures: partsInStoreroom,
      columns: { 'partStore.site.name': text('Site') },
      references: referTo('Disposition'),
      fields: {
        partInventoryId: number('Key', { control: { detailVisible: false } }),
        partId: lookUp('Part', 'Part'),
        partStoreId: lookUp('Storeroom', 'PartStore', { column: true }),
        partNumber: text('Part Identifier', { column: true }),
        partDescription: text('Description', { column: true }),
        manufacturer: text('Manufacturer', { column: true }),
        quantity: number('Quantity', { column: true }),
        ...costFields,
      },
    }),
    // Nothing is kept of it: it is a form.
    kind('PartCostBreakdown', 'analytics', 'partCostBreakdowns', { fields: costFields }),
  ],
  cards: [
    {
      ...shelves,
      // The list offers the saved filters of stock. Each row is about a part: a change to one has the list read anew.
      view: (kinds) => ({
        ...shelves.view(kinds),
        schema: {
          ...schemaOf(kindNamed('PartInStoreroom', kinds), kinds),
          entity: 'PartInventory',
          entityName: 'Vantrel.Part',
        },
      }),
    },
  ],
}
