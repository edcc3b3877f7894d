/*
 * Provides countries with their regions, and a lookup that turns a region's name into its id for
 * other records that need one.
 */
import type { Feature } from '../../definitions/feature.ts'
import { field, kind, referTo } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'

export const region = field('InputLocation', 'number', { to: 'Region' })

/**
 * Gives undefined for an unknown name, and the first match if two countries should share one.
 */
export const regionId = ({ all }: Records, name: string) =>
  all('Region').find(({ regionName }) => regionName === name)?.regionId

/** The second one has provinces; screens know it by its id. */
const countries = {
  'United States': ['California', 'Colorado', 'Illinois', 'Michigan', 'Minnesota', 'Ohio', 'Texas', 'Wisconsin'],
  Canada: ['Alberta', 'British Columbia', 'Manitoba', 'Ontario', 'Quebec', 'Yukon'],
  Mexico: ['Jalisco', 'Oaxaca', 'Sonora', 'Yucatán'],
}

export const locations: Feature = {
  kinds: [
    kind('Country', 'locations', 'countries', { shownBy: ['countryName'] }),
    kind('Region', 'locations', 'regions', { shownBy: ['regionName'], references: referTo('Country') }),
  ],
  fill: ({ add }) => {
    // Countries are added in the order listed, which is what keeps Canada second. Each comes
    // before its regions, because they need its id.
    for (const [countryName, regions] of Object.entries(countries)) {
      const { countryId } = add('Country', { countryName })
      regions.forEach((regionName) => add('Region', { regionName, countryId }))
    }
  },
}
