/*
 * Adds the countries with their regions and finds a region's id by name.
 */
import type { Records } from '../records.ts'

/** The second one has provinces; screens know it by its id. */
const countries = {
  'United States': ['California', 'Colorado', 'Illinois', 'Michigan', 'Minnesota', 'Ohio', 'Texas', 'Wisconsin'],
  Canada: ['Alberta', 'British Columbia', 'Manitoba', 'Ontario', 'Quebec', 'Yukon'],
  Mexico: ['Jalisco', 'Oaxaca', 'Sonora', 'Yucatán'],
}

/**
 * Countries are added in the order written above, which decides their ids; moving Canada would
 * change the id that screens rely on.
 */
export const fillLocations = ({ add }: Records) => {
  for (const [countryName, regions] of Object.entries(countries)) {
    const { countryId } = add('Country', { countryName })
    regions.forEach((regionName) => add('Region', { regionName, countryId }))
  }
}

/**
 * The name must match exactly, otherwise the result is undefined.
 */
export const regionId = ({ all }: Records, name: string) =>
  all('Region').find(({ regionName }) => regionName === name)?.regionId
