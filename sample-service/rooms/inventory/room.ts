import { join } from '../../definitions/feature.ts'
import { measures } from './measures.ts'
import { parts } from './parts.ts'
import { partUsage } from './partUsage.ts'

export const inventory = join(measures, parts, partUsage)
