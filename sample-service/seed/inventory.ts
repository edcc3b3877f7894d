/*
 * Fills the stock catalogue: manufacturers, part types, then the goods, with real parts in a light
 * and a heavy version and fluids and fuel in one. Each good is tied to a component through
 * codesOf, and the maintenance data later uses componentCodeId to find the part that was fitted.
 * Manufacturers and types must be added first and in list order, because parts refer to them by
 * position.
 */
import { keepCustomValues } from '../customFields.ts'
import { dispositionId } from '../dispositions.ts'
import type { Records } from '../records.ts'
import { codesOf } from './maintenanceCodes.ts'
import { measureId } from './measures.ts'

/**
 * Position plus one is used as the id, so a new name belongs at the end.
 */
const manufacturers = ['Brasswick', 'Ellery Filters', 'Tarn & Sons', 'Quillon Electric']
const types = ['Part', 'Fluid', 'Fuel']

/** What it is, which type, what one costs, and what it belongs to. */
const goods = [
  ['Oil Filter', 'Part', 8.4, 'Oil Filter'],
  ['Air Filter', 'Part', 21.75, 'Air Filter'],
  ['Brake Pad Set', 'Part', 64.2, 'Brake Pads'],
  ['Brake Disc', 'Part', 88, 'Brake Disc'],
  ['Wiper Blade', 'Part', 11.3, 'Wiper Blade'],
  ['Headlight Bulb', 'Part', 6.95, 'Headlight'],
  ['Battery', 'Part', 142.5, 'Battery'],
  ['Drive Belt', 'Part', 27.1, 'Drive Belt'],
  ['Hydraulic Hose', 'Part', 53.6, 'Hydraulic Hose'],
  ['Tire', 'Part', 189, 'Tire'],
  ['Engine Oil', 'Fluid', 4.35, 'Lubrication'],
  ['Coolant', 'Fluid', 3.2, 'Cooling'],
  ['Diesel', 'Fuel', 1.12, 'Engine'],
] as const

export const fillInventory = (records: Records) => {
  manufacturers.forEach((name) => records.add('Manufacturer', { name }))
  types.forEach((partTypeName) => records.add('PartType', { partTypeName }))
  const active = dispositionId(records, 'Part', 'Active')

  goods.forEach(([good, type, price, place], index) => {
    // The empty size still gives one round for fluids and fuel. The index, called heavier, is 0 or
    // 1 and is used for calculating below: it raises the identifier by one and doubles the price,
    // from 8.4 to 16.8 for the oil filter.
    const sizes = type === 'Part' ? ['Light', 'Heavy'] : ['']
    sizes.forEach((size, heavier) => {
      // Keeps the capitals of the name and adds a number. Oil Filter gives OF-1040 and OF-1041,
      // Brake Disc at index 3 gives BD-1091 and BD-1092. Steps of 17 leave room for both sizes.
      const manufacturerIdentifier = `${good.replace(/[^A-Z]/g, '')}-${1040 + index * 17 + heavier}`
      const { partId } = records.add('Part', {
        manufacturerIdentifier,
        description: size ? `${good}, ${size} Duty` : good,
        manufacturerId: (index % manufacturers.length) + 1,
        partTypeId: types.indexOf(type) + 1,
        ...codesOf(records, place),
        measureId: measureId(records, type === 'Part' ? 'Each' : 'Gallon'),
        listPrice: price * (1 + heavier),
        canHaveFractionalQuantities: type !== 'Part',
        dispositionId: active,
        notes: null,
      })
      keepCustomValues(records, records.kindNamed('Part'), partId, {
        'Shelf Label': manufacturerIdentifier,
        'Hazardous Material': type !== 'Part' || good === 'Battery',
      })
    })
  })
}
