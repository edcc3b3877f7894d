import type { OwnData } from '../../core/contexts'

/** What blocks of a screen, or editors inside a form, keep of their own. The Save around them stores it, too. */
export function createSavedAlong() {
  const blocks = new Set<OwnData>()

  return {
    /** Returns what takes it back. */
    add(block: OwnData) {
      blocks.add(block)
      return () => void blocks.delete(block)
    },
    /** Resolves, once all have been answered, with the failures. */
    async save(): Promise<unknown[]> {
      const answers = await Promise.allSettled([...blocks].map((block) => block.save()))
      return answers.flatMap((answer) => (answer.status === 'rejected' ? [answer.reason] : []))
    },
    hasChanges: (isCounted: (block: OwnData) => boolean = () => true) =>
      [...blocks].some((block) => isCounted(block) && block.hasChanges()),
  }
}
