import type { Schema, SchemaProperty } from '../../core/schema'

const methods = [
  ['average', 'Average'],
  ['lifo', 'LIFO'],
  ['fifo', 'FIFO'],
]
const perMethod = (field: string, title: string) =>
  methods.map(([method, name]) => [method + field, `${name} ${title}`])
const ofMethod = (method: string, name: string) =>
  ['Taxes', 'FreightCost', 'OtherCost'].map((field) => [method + field, `${name} ${field.replace('Cost', ' Cost')}`])

/** What each part has cost, in the order of the table. */
const costs = [
  ...perMethod('TotalCost', 'Total Cost'),
  ...perMethod('Cost', 'Cost'),
  ...ofMethod('average', 'Average'),
  ...ofMethod('fifo', 'FIFO'),
  ...ofMethod('lifo', 'LIFO'),
]

interface TableState {
  /** The currency's symbol, and how many decimals prices have. */
  symbol: string
  decimals: number
  isCounting: boolean
  /** A phone has room for a narrow table alone. */
  isPhone: boolean
}

/**
 * The columns of a storeroom's parts. While they are counted, only what is needed for that shows, so that it fits a
 * phone. Filters still know all other fields.
 */
export function storeroomSchema(schema: Schema, { symbol, decimals, isCounting, isPhone }: TableState): Schema {
  const shown: Record<string, SchemaProperty> = {
    partNumber: { title: 'Part Identifier', type: 'string', width: isPhone ? 130 : 320, listVisible: true },
    // Behind all costs, nobody would find the quantity.
    quantity: { title: isCounting ? 'Old' : 'Qty', type: 'number', format: 'n', width: 75, listVisible: true },
    ...Object.fromEntries(
      costs.map(([field, title]) => [
        field,
        { title: `${title} (${symbol})`, type: 'number', format: `n${decimals}`, width: 75, listVisible: !isCounting },
      ]),
    ),
  }
  const others = Object.entries(schema.properties)
    .filter(([field]) => !Object.hasOwn(shown, field))
    .map(([field, property]) => [field, { ...property, listVisible: false }])
  // Saved filters are those for stock.
  return { ...schema, entity: 'PartInventory', properties: { ...shown, ...Object.fromEntries(others) } }
}
