import { NoAnswer } from './api/NoAnswer'
import { inTime } from './inTime'

/** How long people wait for a piece of the client that loads when it is first needed, in milliseconds. */
export const LOADING_PATIENCE = 10_000

const ADVICE = 'The service could not be reached. Please check your connection and try again, or reload the page.'

/** For what a press loads. The browser's own words for a failure name a file, and for a lost answer it has none. */
export const loadInTime = <Module>(loading: Promise<Module>, patience = LOADING_PATIENCE) =>
  inTime(loading, patience).catch((cause) => {
    throw new NoAnswer(ADVICE, { cause })
  })
