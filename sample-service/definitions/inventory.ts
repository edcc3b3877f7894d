/*
 * Describes parts with their types and manufacturers, and the cards that list and show them. The
 * look-ups of a part lead to the two smaller kinds, whose `shownBy` fields become the paths
 * "manufacturer.name" and "partType.partTypeName" that the list's rows use. Changing `shownBy`
 * there means changing the rows as well.
 */
import { type Card, detailsCard, listCard } from './card.ts'
import { disposition, kind, lookUp, money, notes, referTo, text, workshop, yesNo } from './kind.ts'
import { anyCode } from './maintenanceCodes.ts'

/**
 * Only parts have an entity id, which also gives them a `templateId` reference. Nobody but
 * administrators may delete them, as `may` leaves that out. Look-ups offer just those with the
 * status "Active".
 */
export const inventoryKinds = [
  kind('PartType', 'inventory', 'partTypes', { shownBy: ['partTypeName'] }),
  kind('Manufacturer', 'inventory', 'manufacturers', { shownBy: ['name'] }),
  kind('Part', 'inventory', 'parts', {
    entityId: 4,
    shownBy: ['manufacturerIdentifier', 'description'],
    dispositions: { Active: 'Active', Inactive: 'Inactive' },
    customFields: { 'Shelf Label': 'Code 39 Barcode', 'Hazardous Material': 'Boolean' },
    queries: { 'Fluids and Fuel': [{ field: 'partType.partTypeName', operator: 'neq', value: 'Part' }] },
    // A usable part is answered as a record of its own, with the part inside.
    references: referTo('SystemCode', 'AssemblyCode', 'Part'),
    may: { create: ['clerk', 'manager'], update: ['clerk', 'manager'] },
    fields: {
      manufacturerIdentifier: text('Part Identifier', { required: true, column: true }),
      description: text('Description', { required: true, column: true }),
      manufacturerId: lookUp('Manufacturer', 'Manufacturer', { column: true }),
      partTypeId: lookUp('Type', 'PartType', { required: true, column: true }),
      componentCodeId: anyCode('Maintenance Code'),
      measureId: lookUp('Measure', 'Measure', { required: true }),
      listPrice: money('List Price', { column: true }),
      canHaveFractionalQuantities: yesNo('Fractional Quantities'),
      dispositionId: disposition(),
      notes: notes('Notes'),
    },
  }),
]

/**
 * Both cards are for the workshop, so drivers are not among their roles.
 */
export const inventoryCards: Card[] = [
  listCard({
    name: 'parts-list',
    title: 'Parts',
    for: workshop,
    icon: 'parts',
    favorite: true,
    lists: 'Part',
    rows: [['manufacturerIdentifier'], ['description'], ['manufacturer.name', 'partType.partTypeName']],
    orderBy: 'manufacturerIdentifier',
  }),
  detailsCard({ for: workshop, shows: 'Part' }),
]
