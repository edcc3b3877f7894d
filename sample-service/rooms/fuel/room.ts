/*
 * Joins the features for fuels, usages and their import into one, with `fillUsages` handed over as
 * `fillLast`.
 */
import { join } from '../../definitions/feature.ts'
import { fillUsages } from './firstUsages.ts'
import { fuels } from './fuels.ts'
import { importDefinitions } from './importer/definitions.ts'
import { importer } from './importer/importer.ts'
import { usages } from './usages.ts'

export const fuel = join(fuels, usages, importDefinitions, importer, { fillLast: fillUsages })
