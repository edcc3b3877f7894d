/*
 * Builds the form for a usage of fuel or another fluid. fetchUsageSchema joins the schemas of the
 * header and its line into one, once per kind of usage. usageRules then adds what depends on the
 * values entered so far, including the list of parts from partResource, so it has to be worked out
 * anew when the usage changes.
 */
import { ApiService } from '../../core/api/ApiService'
import { equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import type { InputResource, Schema, SchemaProperty } from '../../core/schema'
import { lookUp, sameAs } from '../lookUp'
import type { FluidUsage } from './fluidUsage'

/**
 * Both texts serve twice: as the start of the form's title and as the start of the part type
 * hierarchy that the parts are filtered by.
 */
const { FUEL, FLUID } = constants.Inventory.PartTypes

export const usageTitle = (isFueling: boolean) => `${isFueling ? FUEL : FLUID} Usage`

/** One form for the usage and what it moves in stock. */
export async function fetchUsageSchema(isFueling: boolean): Promise<Schema> {
  const [{ data: header }, { data: line }] = await Promise.all([
    ApiService.fetchSchema('fluid-usage-inventory-header'),
    ApiService.fetchSchema('fluid-usage-inventory-detail'),
  ])
  // Where both schemas have a property of the same name, that of the line wins. The stores and the
  // cost are not required here, because usageRules decides on them by `inHouse`.
  return {
    name: 'fluid-usage-inventory-custom-header-detail',
    title: usageTitle(isFueling),
    entity: 'InventoryTransactionHeader',
    entityId: header.entityId,
    service: 'inventory',
    resource: 'inventorytransactionheaders',
    required: ['assetId', 'personId', 'inHouse', 'transactionDate', 'partId', 'quantity'],
    properties: { ...header.properties, ...line.properties },
  }
}

/** The fuels, or the other fluids, that the chosen storeroom has or the chosen vendor store sells. */
function partResource({ isFueling, inHouse, fluidUsageId, asset }: FluidUsage): InputResource {
  const [number, description] = ['part.manufacturerIdentifier', 'part.description']
  // Only a stored fuel usage is held to the fuel of its asset: with part type 7 just parts of that
  // type are listed. Otherwise this is falsy and the condition is left out.
  const fuelTypeId = fluidUsageId && isFueling && asset?.partTypeId
  return lookUp({
    from: inHouse ? ['inventory', 'partinventories'] : ['procurement', 'vendorstoreparts'],
    value: 'part.partId',
    label: [number, { text: ' ' }, description],
    lines: [[number], [description]],
    sort: [number, description],
    expands: ['Part'],
    where: [
      { field: 'part.partType.partTypeNameHierarchy', operator: 'startswith', value: isFueling ? FUEL : FLUID },
      equals('part.disposition.status.name', 'Active'),
      sameAs(inHouse ? 'partStoreId' : 'vendorStoreId'),
      ...(fuelTypeId ? [equals('part.partTypeId', fuelTypeId)] : []),
    ],
    amount: 100,
  })
}

/** What the form asks for depends on where the fluid comes from. */
export const usageRules = (usage: FluidUsage): Record<string, Partial<SchemaProperty>> => ({
  assetId: { readonly: true },
  partStoreId: { readonly: !usage.inHouse, required: usage.inHouse },
  vendorStoreId: { readonly: usage.inHouse, required: !usage.inHouse },
  totalCost: { readonly: usage.inHouse, required: !usage.inHouse },
  // Neither list has its parts by their keys.
  partId: { alternateValueFetch: true, resource: partResource(usage) },
})
