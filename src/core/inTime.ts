import { NoAnswer } from './api/NoAnswer'

/** How long people wait for an answer, in milliseconds. */
export const PATIENCE = 60_000

/** Rejects when what is being read has not come after a minute: nobody waits for ever. */
export function inTime<Result>(reading: Promise<Result>, patience = PATIENCE) {
  let timer: ReturnType<typeof setTimeout>
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new NoAnswer('The service does not answer.')), patience)
  })
  return Promise.race([reading, tooLate]).finally(() => clearTimeout(timer))
}
