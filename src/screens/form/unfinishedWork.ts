/** What fields have begun and a record needs before it is stored, as the id of a picture that is still being sent. */
export function createUnfinishedWork() {
  const running = new Set<Promise<unknown>>()

  function waitFor(work: Promise<unknown>) {
    running.add(work)
    const forget = () => running.delete(work)
    work.then(forget, forget)
  }

  /** Rejects if any of it fails. */
  const finish = () => Promise.all(running)

  return { waitFor, finish, isRunning: () => running.size > 0 }
}
