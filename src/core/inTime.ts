/** How long people wait without a word, in milliseconds. */
export const PATIENCE = 60_000

/** Rejects when what is being read has not come after a minute: nobody waits for ever. */
export function inTime<Result>(reading: Promise<Result>) {
  let timer: ReturnType<typeof setTimeout>
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('The service does not answer.')), PATIENCE)
  })
  return Promise.race([reading, tooLate]).finally(() => clearTimeout(timer))
}
