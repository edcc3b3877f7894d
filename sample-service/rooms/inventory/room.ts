import { join } from '../../definitions/feature.ts'
import { parts } from './parts.ts'
import { partUsage } from './partUsage.ts'
import { purchasing } from './purchasing.ts'
import { stockMovements } from './stockMovements.ts'
import { partStock } from './storerooms.ts'
import { vendors } from './vendors.ts'

export const inventory = join(vendors, parts, partStock, partUsage, stockMovements, purchasing)
