/*
 * Describes countries and the regions that refer to them, and makes location fields that lead to
 * regions.
 */
import { field, kind, referTo } from './kind.ts'

export const locationKinds = [
  kind('Country', 'locations', 'countries', { shownBy: ['countryName'] }),
  kind('Region', 'locations', 'regions', { shownBy: ['regionName'], references: referTo('Country') }),
]

export const region = field('InputLocation', 'number', { to: 'Region' })
