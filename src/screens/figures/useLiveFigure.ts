import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { isForbidden } from '../../core/api/isRefusal'
import { askUntil } from '../../core/api/whoAsks'
import { inTime } from '../../core/inTime'
import { messages } from '../../core/messages'
import { createPoller } from '../../core/poller'
import { useAuth } from '../../core/stores/auth'
import type { QueryOperation } from '../../core/types'

const SECOND = 1000
const pauses = { every: 600 * SECOND, afterFailure: 3 * SECOND }
/** A figure that was kept from the last time is new enough for that long. */
const KEPT = 30 * SECOND

/**
 * What a query finds, as one number or as the points of a chart: read again and again while it is shown, and at once
 * when the query has become another. A failure is told once, and costs neither the figure nor the next reads.
 *
 * @param query answers nothing while it isn't known yet
 * @param kept the figure from the last time, which shows at once
 */
export function useLiveFigure<Figure>(
  query: () => QueryOperation | undefined,
  read: (query: QueryOperation) => Promise<Figure>,
  kept?: Figure,
) {
  const figure = shallowRef(kept)
  const failed = ref(false)

  const poller = createPoller(async (stopped) => {
    const asked = query()
    if (!asked) return
    try {
      const found = await inTime(askUntil(stopped, () => read(asked)))
      if (stopped.aborted) return
      figure.value = found
      failed.value = false
    } catch (failure) {
      if (!stopped.aborted && !failed.value) {
        failed.value = true
        messages.showErrorMessage(failure)
      }
      // Whoever may not see the figure would get the same answer every few seconds.
      if (!isForbidden(failure)) throw failure
    }
  }, pauses)
  onScopeDispose(poller.stop)
  // While somebody has to sign in again, nobody sees the figure, and nothing would be answered.
  const auth = useAuth()
  watch(
    () => auth.interrupted,
    (isInterrupted) => (isInterrupted ? poller.stop() : poller.start()),
  )

  watch(
    () => JSON.stringify(query()),
    (asked, before) => {
      if (before) figure.value = undefined
      if (asked) poller.start(figure.value === undefined ? 0 : KEPT)
    },
    { immediate: true },
  )

  return { figure, failed, refresh: () => poller.start() }
}
