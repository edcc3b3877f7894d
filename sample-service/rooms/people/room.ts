/*
 * Joins six features into one, with sites listed before persons, whose fill looks up the stored
 * sites.
 */
import { join } from '../../definitions/feature.ts'
import { contactInfo } from './contactInfo.ts'
import { locations } from './locations.ts'
import { people as persons } from './people.ts'
import { sites } from './sites.ts'
import { timeCards } from './timeCards.ts'
import { timeClock } from './timeClock.ts'

export const people = join(locations, sites, contactInfo, persons, timeClock, timeCards)
