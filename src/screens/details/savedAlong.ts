import type { OwnData } from '../../core/contexts'
import { useMessages } from '../../core/messages'

/** What blocks of a details screen keep of their own. The screen's Save stores it beside the record. */
export function createSavedAlong() {
  const messages = useMessages()
  const blocks = new Set<OwnData>()
  let saving = Promise.resolve(true)

  async function saveOne({ save }: OwnData) {
    try {
      await save()
      return true
    } catch (failure) {
      messages.showErrorMessage(failure)
      return false
    }
  }

  return {
    /** Returns what takes it back. */
    add(block: OwnData) {
      blocks.add(block)
      return () => void blocks.delete(block)
    },
    begin: () => void (saving = Promise.all([...blocks].map(saveOne)).then((saved) => saved.every(Boolean))),
    /** Resolves, once all have been answered, to whether nothing is missing. What is missing has been said. */
    isSaved: () => saving,
    hasChanges: () => [...blocks].some((block) => block.hasChanges()),
  }
}
