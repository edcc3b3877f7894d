/*
 * Describes parts with their types, makers and groups of equivalents, and fills in a sample
 * catalogue. The filling has two stages: fill adds makers and types and then the parts that refer
 * to them, and fillLast finds some of those parts again by description to derive a battery core
 * and an equivalent oil filter. Makers are referred to by their position in an array, types by a
 * lookup of their name. Changing a description, or the order of the makers, therefore affects code
 * further down.
 */
import { asRecord } from '../../call.ts'
import { keepCustomValues } from '../../customFields.ts'
import { detailsCard, listCard, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { disposition, kind, lookUp, notes, price, referTo, text, workshop, yesNo } from '../../definitions/kind.ts'
import { relatedBlock } from '../../definitions/related.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, update } from '../../editing.ts'
import type { Records } from '../../records.ts'
import { anyCode, codesOf } from '../maintenance/codes.ts'
import { measureId } from '../reference/measures.ts'
import { transferBlock } from './storerooms.ts'

/**
 * The order matters: fill and fillLast take a position plus 1 for the manufacturerId, so
 * Brasswick, at index 4, is 5. The makers have to be added in this order, with no others before
 * them.
 */
const manufacturers = ['Ellery Filters', 'Tarn & Sons', 'Quillon Electric', 'Northmoor Oils', 'Brasswick']
/** The types of parts, each with the path that leads to it from the widest one. */
const types = {
  Part: 'Part',
  Fluid: 'Fluid',
  Fuel: 'Fuel',
  Oil: 'Fluid / Oil',
  Diesel: 'Fuel / Diesel',
  Gasoline: 'Fuel / Gasoline',
}

/**
 * Finds the id by name among the stored records, so it gives undefined until fill has added the
 * types. The type of name admits just the keys of types, which lets the compiler catch a misspelt
 * one.
 */
export const partTypeId = ({ all }: Records, name: keyof typeof types) =>
  all('PartType').find(({ partTypeName }) => partTypeName === name)?.partTypeId

/** For each part: what it is, who makes it, its type, its price, and the component that it belongs to. */
const goods = [
  ['Oil Filter', 'Ellery Filters', 'Part', 8.4, 'Oil Filter'],
  ['Air Filter', 'Ellery Filters', 'Part', 21.75, 'Air Filter'],
  ['Brake Pad Set', 'Tarn & Sons', 'Part', 64.2, 'Brake Pads'],
  ['Brake Disc', 'Tarn & Sons', 'Part', 88, 'Brake Disc'],
  ['Wiper Blade', 'Tarn & Sons', 'Part', 11.3, 'Wiper Blade'],
  ['Headlight Bulb', 'Quillon Electric', 'Part', 6.95, 'Headlight'],
  ['Battery', 'Quillon Electric', 'Part', 142.5, 'Battery'],
  ['Drive Belt', 'Tarn & Sons', 'Part', 27.1, 'Drive Belt'],
  ['Hydraulic Hose', 'Brasswick', 'Part', 53.6, 'Hydraulic Hose'],
  ['Tire', 'Tarn & Sons', 'Part', 189, 'Tire'],
  ['Engine Oil', 'Northmoor Oils', 'Oil', 17.4, 'Lubrication'],
  ['Coolant', 'Northmoor Oils', 'Fluid', 12.8, 'Cooling'],
  ['Diesel', 'Northmoor Oils', 'Diesel', 3.89, 'Engine'],
] as const

/**
 * Makers and types go in before the goods, because each part needs their ids when it is added.
 */
const fill = (records: Records) => {
  manufacturers.forEach((name) => records.add('Manufacturer', { name }))
  for (const [partTypeName, partTypeNameHierarchy] of Object.entries(types)) {
    records.add('PartType', { partTypeName, partTypeNameHierarchy })
  }
  const active = dispositionId(records, 'Part', 'Active')

  goods.forEach(([good, manufacturer, type, price, place], index) => {
    // A good of type Part becomes two records, Light and Heavy; a fluid or fuel becomes one, whose
    // empty size leaves the description as it is. The ten parts and three liquids in goods thus
    // make 23 records.
    const sizes = type === 'Part' ? ['Light', 'Heavy'] : ['']
    // heavier is the index of the size, 0 or 1, and serves as a number: it is added to the
    // identifier and doubles the price. The Light oil filter costs 8.4, the Heavy one 16.8.
    sizes.forEach((size, heavier) => {
      // Joins the capitals of the name to a number. Air Filter, at index 1, gives AF-1057 for
      // Light and AF-1058 for Heavy. Steps of 17 leave room for both sizes, so no two goods share
      // a number.
      const manufacturerIdentifier = `${good.replace(/[^A-Z]/g, '')}-${1040 + index * 17 + heavier}`
      // What is not of type Part is measured in gallons and may have fractions, so
      // requireCountable in corrections.ts accepts 2.5 of Engine Oil but not of a Tire.
      const { partId } = records.add('Part', {
        manufacturerIdentifier,
        description: size ? `${good}, ${size} Duty` : good,
        manufacturerId: manufacturers.indexOf(manufacturer) + 1,
        partTypeId: partTypeId(records, type),
        ...codesOf(records, place),
        measureId: measureId(records, type === 'Part' ? 'Each' : 'Gallon'),
        listPrice: price * (1 + heavier),
        canHaveFractionalQuantities: type !== 'Part',
        dispositionId: active,
      })
      // Custom values are kept by the id of the part, so the part has to be added first. The keys
      // are the names that the Part kind declares under customFields.
      keepCustomValues(records, records.kindNamed('Part'), partId, {
        'Shelf Label': manufacturerIdentifier,
        'Hazardous Material': type !== 'Part' || good === 'Battery',
      })
    })
  })
}

/** What comes back when a battery is replaced, and an oil filter of another maker that fits the same engines. */
const fillLast = ({ all, find, add }: Records) => {
  // The match is exact, including the comma and the size that fill puts in. If nothing matches,
  // the empty object keeps the destructuring below from throwing, but the fields are then
  // undefined.
  const described = (description: string) => all('Part').find((part) => part.description === description) ?? {}
  // partId is taken out so that the copy does not carry the key of the battery; it is used for
  // coreOfId instead.
  const { partId: batteryId, ...battery } = described('Battery, Light Duty')
  // The values after the spread replace those of the battery: B-1142 becomes B-1142-C, and the
  // price is 18 instead of 142.5. Maker, type and measure stay the same.
  add('Part', {
    ...battery,
    manufacturerIdentifier: `${battery.manufacturerIdentifier}-C`,
    description: 'Battery Core, Light Duty',
    coreOfId: batteryId,
    listPrice: 18,
  })

  const { partId: filterId, ...filter } = described('Oil Filter, Light Duty')
  // The group of equivalents belongs to the configuration of the component that the filter is for.
  // If there is none, the reference stays undefined.
  const config = all('ComponentCodeConfig').find((one) => one.componentCodeId === filter.componentCodeId)
  // The group is named after the first filter, OF-1040, and has to exist before either filter can
  // refer to it.
  const { equivalentPartsId } = add('EquivalentParts', {
    componentCodeConfigId: config?.componentCodeConfigId,
    equivalentPartsName: filter.manufacturerIdentifier,
  })
  // filter is a copy made by the destructuring, so the group is set on the record that find
  // returns. Setting it on filter would not reach that record.
  Object.assign(find('Part', filterId) ?? {}, { equivalentPartsId })
  // The copy was taken before the group existed, so equivalentPartsId is given here as well. The
  // description stays that of the first filter, and the two differ in identifier, maker and price.
  add('Part', {
    ...filter,
    manufacturerIdentifier: 'BW-77',
    manufacturerId: manufacturers.indexOf('Brasswick') + 1,
    listPrice: 7.95,
    equivalentPartsId,
  })
}

/**
 * The update action puts corePartId after the spread of the body, so it goes on as null whatever a
 * screen sends; coreOfId is the field to edit. The query for fluids and fuel takes in every type
 * not named Part, so a type added to types falls under it without further change.
 */
export const parts: Feature = {
  kinds: [
    kind('PartType', 'inventory', 'partTypes', { shownBy: ['partTypeName'] }),
    kind('Manufacturer', 'inventory', 'manufacturers', { shownBy: ['name'] }),
    kind('EquivalentParts', 'inventory', 'equivalentParts', {
      shownBy: ['equivalentPartsName'],
      references: referTo('ComponentCodeConfig'),
      may: { create: ['clerk', 'manager'] },
      fields: { equivalentPartsName: text('Name', { required: true }) },
    }),
    kind('Part', 'inventory', 'parts', {
      entityId: 4,
      shownBy: ['manufacturerIdentifier', 'description'],
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
      customFields: { 'Shelf Label': 'Code 39 Barcode', 'Hazardous Material': 'Boolean' },
      queries: { 'Fluids and Fuel': [{ field: 'partType.partTypeName', operator: 'neq', value: 'Part' }] },
      // A usable part is answered as a record of its own, with the part inside.
      references: referTo('SystemCode', 'AssemblyCode', 'Part', 'EquivalentParts'),
      may: { create: ['clerk', 'manager'], update: ['clerk', 'manager'] },
      fields: {
        manufacturerIdentifier: text('Part Identifier', { required: true, column: true }),
        description: text('Description', { required: true, column: true }),
        manufacturerId: lookUp('Manufacturer', 'Manufacturer', { column: true }),
        partTypeId: lookUp('Type', 'PartType', { required: true, column: true }),
        componentCodeId: anyCode('Maintenance Code'),
        measureId: lookUp('Measure', 'Measure', { required: true }),
        listPrice: price('List Price', { column: true }),
        canHaveFractionalQuantities: yesNo('Fractional Quantities'),
        coreOfId: lookUp('Core Of', 'Part'),
        // Screens find it by the field above, and show it in its place.
        corePartId: lookUp('Core Part', 'Part', { opens: 'part-details', control: { detailVisible: false } }),
        dispositionId: disposition(),
        notes: notes('Notes'),
      },
    }),
  ],
  cards: [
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
    detailsCard({
      for: workshop,
      shows: 'Part',
      first: [
        relatedBlock({
          lists: 'PartInventory',
          by: 'partId',
          title: 'Storerooms',
          rows: [['partStore.name', 'partStore.site.name'], ['Quantity: quantity']],
          orderBy: 'partInventoryId',
        }),
      ],
      blocks: [{ name: 'PartEquivalentsDataTable', title: 'Equivalent Parts' }, transferBlock],
      more: { specificationsView: 'PartSpecifications' },
    }),
    plainCard('part-equivalents-data-table', 'Equivalent Part', 'EquivalentPartDetails', {
      for: ['clerk', 'manager', 'administrator'],
    }),
  ],
  actions: {
    'PUT inventory/parts/:id/update': (call) =>
      answer('Part', update('Part', call.place.id, { ...asRecord(call.body), corePartId: null }, call), call),
  },
  fill,
  fillLast,
}
