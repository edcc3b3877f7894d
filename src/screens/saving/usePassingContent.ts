import { inject, onScopeDispose, provide } from 'vue'
import { cardHostKey } from '../../core/contexts'
import { createLeaveQuestions } from '../../core/leaveQuestions'

/**
 * For a place that shows one record after another while its page stays, as beside a list. Before it goes on to the next,
 * `mayLeave` asks whoever has typed there.
 */
export function usePassingContent() {
  const { add, mayLeave } = createLeaveQuestions()
  const host = inject(cardHostKey, undefined)
  const removeQuestion = host?.beforeClose?.(mayLeave)
  if (removeQuestion) onScopeDispose(removeQuestion)
  provide(cardHostKey, { ...host, beforeClose: add })
  return { mayLeave }
}
