/*
 * Fills one storeroom with 300 small parts, made by crossing a few goods with their sizes: 84
 * sizes for each of two screws, 12 for each of four fuses and 21 for each of four hoses. `fill`
 * adds the maker and the storeroom, then each part with its stock, and at last gives one hose
 * monthly restock levels. It needs a site to be there already.
 */
import type { Feature } from '../../definitions/feature.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'
import { measureId } from '../reference/measures.ts'
import { partTypeId } from './parts.ts'
import { stockPart } from './storerooms.ts'

const lengths = [10, 12, 16, 20, 25, 30, 35, 40, 45, 50, 60, 70, 80, 100]
const screws = ['M4', 'M5', 'M6', 'M8', 'M10', 'M12'].flatMap((width) =>
  lengths.map((length) => `${width} x ${length}`),
)
const fuses = [1, 2, 3, 5, 7.5, 10, 15, 20, 25, 30, 40, 50].map((amperes) => `${amperes} A`)
const hoses = [4, 6, 8, 10, 12, 16, 20].flatMap((width) => [1, 2, 5].map((length) => `${width} mm, ${length} m`))

/** What one costs, and the sizes that it comes in. */
const goods: Record<string, { price: number; sizes: string[] }> = {
  'Hex Screw': { price: 0.12, sizes: screws },
  'Socket Screw': { price: 0.16, sizes: screws },
  'Blade Fuse': { price: 0.35, sizes: fuses },
  'Mini Fuse': { price: 0.4, sizes: fuses },
  'Large Fuse': { price: 1.1, sizes: fuses },
  'Glass Fuse': { price: 0.25, sizes: fuses },
  'Fuel Hose': { price: 6.5, sizes: hoses },
  'Coolant Hose': { price: 8.2, sizes: hoses },
  'Air Hose': { price: 7.1, sizes: hoses },
  'Washer Hose': { price: 3.4, sizes: hoses },
}

/**
 * Nobody counts the smallest parts. Glass fuses are used up and not bought again, and the washer hoses are for cars long
 * sold.
 */
const stateOf = (good: string, size: string, records: Records) => {
  // Stands first, so the smallest size of both screws has no count. Null is not the same as 0:
  // `requireStock` lets a use of any amount pass.
  if (size === 'M4 x 10') return { quantity: null }
  if (good === 'Glass Fuse') return { isStocked: false }
  if (good !== 'Washer Hose') return {}
  return { quantity: 0, dispositionId: dispositionId(records, 'PartInventory', 'Inactive') }
}

/** Antifreeze is changed before the winter. */
const keepLevels = ({ all, add }: Records) => {
  const part = all('Part').find(({ description }) => description === 'Coolant Hose 4 mm, 1 m')
  const stock = all('PartInventory').find(({ partId }) => partId === part?.partId)
  if (!stock) return
  stock.hasMonthlyRestockLimits = true
  for (let month = 1; month <= 12; month++) {
    // September to December ask for 20 to 40 pieces, the months before for 5 to 10.
    const minimumQuantity = month > 8 ? 20 : 5
    add('PartRestockLevel', {
      partInventoryId: stock.partInventoryId,
      month,
      minimumQuantity,
      maximumQuantity: 2 * minimumQuantity,
    })
  }
}

/** A storeroom that takes days to count. Its parts stand behind all others in the lists. */
export const smallParts: Feature = {
  fill(records) {
    const { manufacturerId } = records.add('Manufacturer', { name: 'Zellwick Supply' })
    const { siteId } = records.all('Site')[0]
    const { partStoreId } = records.add('PartStore', { name: 'Small Parts Store', siteId })
    const shared = {
      manufacturerId,
      partTypeId: partTypeId(records, 'Part'),
      measureId: measureId(records, 'Each'),
      canHaveFractionalQuantities: false,
      dispositionId: dispositionId(records, 'Part', 'Active'),
    }
    for (const [good, { price, sizes }] of Object.entries(goods)) {
      // The capitals tell the goods apart: the second Hex Screw is `ZHS-1005`. A new good needs
      // capitals that no other has, or its identifiers repeat.
      const initials = good.replace(/[^A-Z]/g, '')
      sizes.forEach((size, index) => {
        const { partId } = records.add('Part', {
          ...shared,
          manufacturerIdentifier: `Z${initials}-${1000 + index * 5}`,
          description: `${good} ${size}`,
          listPrice: price,
        })
        // Quantities run from 12 to 100 in steps of 11 and start again with the tenth size. What
        // `stateOf` returns comes last, so that its quantity replaces the computed one.
        stockPart(records, { partStoreId, partId, quantity: 12 + (index % 9) * 11, ...stateOf(good, size, records) })
      })
    }
    // Runs after the loop, because it looks for a hose that the loop adds.
    keepLevels(records)
  },
}
