import { join } from '../../definitions/feature.ts'
import { parts } from './parts.ts'
import { partUsage } from './partUsage.ts'
import { purchasing } from './purchasing.ts'
import { vendors } from './vendors.ts'

export const inventory = join(vendors, parts, partUsage, purchasing)
