/*
 * Joins the features about assets into a single one. The import from assets.ts is renamed to
 * `owned` because the joined feature itself is exported as `assets`.
 */
import { join } from '../../definitions/feature.ts'
import { assets as owned } from './assets.ts'
import { associations } from './associations.ts'
import { driverAssignments } from './driverAssignments.ts'
import { intake } from './intake.ts'
import { meterFitting } from './meterFitting.ts'
import { meters } from './meters.ts'
import { operationalHours } from './operationalHours.ts'
import { warranties } from './warranties.ts'

export const assets = join(
  owned,
  meters,
  meterFitting,
  driverAssignments,
  intake,
  operationalHours,
  warranties,
  associations,
)
