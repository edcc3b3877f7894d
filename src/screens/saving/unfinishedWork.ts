/** What fields have begun and a record needs before it is stored, as the id of a picture that is still being sent. */
export function createUnfinishedWork() {
  const works = new Map<unknown, Promise<unknown>>()
  /** Fields whose entries can't be stored as they stand. */
  const faulty = new Set<unknown>()

  /** Newer work of the same field takes the place of the older. */
  function waitFor(work: Promise<unknown>, field: unknown = work) {
    works.set(field, work)
    const forget = () => works.get(field) === work && works.delete(field)
    // Failed work is kept until a save has said so: the record would seem to be stored with it.
    work.then(forget, () => {})
  }

  /** Rejects if any of it fails, or has failed since the last time. */
  async function finish(): Promise<void> {
    if (works.size === 0) return
    for (const [field, work] of works) {
      try {
        await work
      } catch (failure) {
        if (works.get(field) === work) works.delete(field)
        throw failure
      }
    }
    // What one field has found may be what another has waited for.
    await new Promise((resolve) => setTimeout(resolve))
    return finish()
  }

  const lastSteps = new Set<() => Promise<unknown>>()
  function beforeSending(step: () => Promise<unknown>) {
    lastSteps.add(step)
    return () => void lastSteps.delete(step)
  }

  /** Rejects with the first failure. */
  async function takeLastSteps() {
    for (const step of lastSteps) await step()
  }

  /** Something was typed or chosen that the record doesn't have yet, or can't have as it stands. */
  const isUnfinished = () => works.size > 0 || faulty.size > 0

  return { waitFor, faulty, finish, beforeSending, takeLastSteps, isUnfinished }
}
