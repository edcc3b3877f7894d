import { join } from '../../definitions/feature.ts'
import { fillUsages } from './firstUsages.ts'
import { fuels } from './fuels.ts'
import { usages } from './usages.ts'

export const fuel = join(fuels, usages, { fillLast: fillUsages })
