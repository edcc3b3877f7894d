import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, number, referTo, text } from '../../definitions/kind.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'

/** Every site has these. */
const storerooms = ['Parts Room', 'Service Truck', 'Tire Shed']

/** How many of a part are in each of them, by the beginning of its name. Of all others the first one has plenty. */
const scarce: Record<string, number[]> = { 'Tire, Light': [5, 1, 0], Battery: [4], Diesel: [] }

const fill = ({ all, add }: Records) => {
  for (const { siteId } of all('Site')) {
    const stores = storerooms.map((name) => add('PartStore', { name, siteId }))
    for (const { partId, description } of all('Part')) {
      const [, quantities] = Object.entries(scarce).find(([name]) => String(description).startsWith(name)) ?? []
      const stocked = quantities ?? [40, 6]
      stocked.forEach((quantity, index) =>
        add('PartInventory', { partStoreId: stores[index].partStoreId, partId, quantity }),
      )
    }
  }
}

/** How many of the part's own measure have been used: so its stock is counted. */
export const countUsed = ({ all, find }: Records, { partId, measureId, quantity }: Row) => {
  const own = find('Part', partId)?.measureId
  const conversion = all('MeasureConversion').find((one) => one.measureId === measureId && one.toMeasureId === own)
  return Number(quantity) * Number(conversion?.factor ?? 1)
}

const stockOf = ({ all }: Records, { partStoreId, partId }: Row) =>
  all('PartInventory').find((one) => one.partStoreId === partStoreId && one.partId === partId)

export const requireStock = (records: Records, use: Row, count: number) => {
  const { quantity = 0 } = stockOf(records, use) ?? {}
  if (count <= Number(quantity)) return
  throw new Refusal(400, `${records.find('PartStore', use.partStoreId)?.name} only has ${quantity} in stock.`)
}

/** With less than nothing it puts them back. */
export const takeFromStock = (records: Records, use: Row, count: number) => {
  const { partStoreId, partId } = use
  const stock = stockOf(records, use) ?? records.add('PartInventory', { partStoreId, partId, quantity: 0 })
  stock.quantity = Number(stock.quantity) - count
}

/** Where parts are kept, and how many there are. */
export const partStock: Feature = {
  kinds: [
    kind('PartStore', 'inventory', 'partStores', {
      shownBy: ['name'],
      fields: { name: text('Name', { required: true }), siteId: lookUp('Site', 'Site', { required: true }) },
    }),
    kind('PartInventory', 'inventory', 'partInventories', {
      references: referTo('PartStore', 'Part'),
      fields: { quantity: number('Quantity') },
    }),
  ],
  fill,
}
