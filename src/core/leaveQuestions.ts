type MayLeave = () => boolean | Promise<boolean>

/** What is asked before something goes away that people may have typed into. */
export function createLeaveQuestions() {
  const questions = new Set<MayLeave>()

  return {
    /** Returns what takes it back. */
    add(ask: MayLeave) {
      questions.add(ask)
      return () => void questions.delete(ask)
    },
    /** False as soon as the person wants to stay. */
    async mayLeave() {
      for (const ask of questions) if (!(await ask())) return false
      return true
    },
  }
}
