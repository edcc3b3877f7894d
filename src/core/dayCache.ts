const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** JSON in local storage for what counts for a day. The caller decides where the expiry stands in it. */
export function dayCache<Stored>(key: string) {
  function load(): Stored | null {
    try {
      return JSON.parse(localStorage.getItem(key) || 'null')
    } catch (error) {
      console.error(`Stored "${key}" is damaged:`, error)
      return null
    }
  }

  function save(stored: Stored) {
    try {
      localStorage.setItem(key, JSON.stringify(stored))
    } catch (error) {
      // A full storage costs the next start a request, nothing more.
      console.error(`"${key}" could not be stored:`, error)
    }
  }

  return { load, save, clear: () => localStorage.removeItem(key) }
}

export const inOneDay = () => new Date(Date.now() + DAY).toISOString()

/** Whole minutes until that moment; negative once a whole minute has passed since. */
export const minutesUntil = (expiration: string) => Math.trunc((Date.parse(expiration) - Date.now()) / MINUTE)
