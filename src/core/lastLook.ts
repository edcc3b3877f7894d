import { isGone } from './api/isRefusal'
import { NoAnswer } from './api/NoAnswer'
import { inTime } from './inTime'
import { NamedFailure, Warning } from './messages'
import { useAuth } from './stores/auth'

/**
 * People act on what they see, which others may have changed since: right before a command is sent, that is read once more.
 * Whoever finds something else then shows it, and says so. A read that fails is told once; the next try goes on without
 * an answer.
 */
export function createLastLook(tryAgain = 'Try again to do it all the same') {
  /** The person has heard that nobody knows what is stored. */
  let isWarned = false

  return async function look<Answer>(read: () => Promise<Answer>): Promise<Answer | undefined> {
    try {
      const answer = await inTime(read())
      isWarned = false
      return answer
    } catch (failure) {
      // Nothing can be done with what is gone, nor by whoever has to sign in first, or has no line to the service.
      if (isGone(failure) || useAuth().hasExpired || failure instanceof NoAnswer) throw failure
      // The read has gone well, and what it has found is said.
      if (failure instanceof Warning) throw failure
      isWarned = !isWarned
      if (isWarned) throw new NamedFailure(`Others may have changed this meanwhile. ${tryAgain}:`, failure)
      return undefined
    }
  }
}
