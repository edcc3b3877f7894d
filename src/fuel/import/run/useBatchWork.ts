import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { isRefusal } from '../../../core/api/isRefusal'
import { createPoller } from '../../../core/poller'
import { fetchAction, fetchStatus, type ImportBatch } from './importBatch'
import { type ImportSize, nextEstimate } from './progress'

const PAUSE = 10_000

/** The importer works behind its answers. It is asked how far it is until it has ended, also when it doesn't answer. */
export function useBatchWork() {
  const batch = shallowRef<ImportBatch>()
  const estimate = ref(0)
  /** The newest question has not been answered. */
  const isUnheard = ref(false)

  let size: ImportSize
  let end: (batch: ImportBatch) => void

  async function read(stopped: AbortSignal) {
    const known = batch.value
    if (!known) return
    try {
      const next = known.isProcessing ? await fetchStatus(known.importBatchId) : await fetchAction(known)
      if (stopped.aborted) return
      isUnheard.value = false
      if (!known.isProcessing) return finish(next)
      batch.value = next
      estimate.value = nextEstimate(estimate.value, next, size)
    } catch (failure) {
      if (!stopped.aborted) isUnheard.value = true
      throw failure
    }
  }
  const poller = createPoller(read, { every: PAUSE, afterFailure: PAUSE })
  onScopeDispose(poller.stop)

  function stop() {
    poller.stop()
    batch.value = undefined
  }

  function finish(ended: ImportBatch) {
    stop()
    end(ended)
  }

  /**
   * Resolves with the batch once it has ended, and never when the person has left. Rejects when the service refuses the
   * request that begins it.
   */
  function follow(begun: ImportBatch, expected: ImportSize, beginning?: Promise<unknown>) {
    batch.value = begun
    estimate.value = 0
    isUnheard.value = false
    size = expected
    return new Promise<ImportBatch>((resolve, reject) => {
      end = resolve
      beginning?.catch((failure) => {
        const isCurrent = batch.value?.importBatchId === begun.importBatchId
        if (!isCurrent || !isRefusal(failure)) return console.error(failure)
        stop()
        reject(failure)
      })
      poller.start()
    })
  }

  return { isAtWork: computed(() => Boolean(batch.value)), estimate, isUnheard, follow }
}

export type BatchWork = ReturnType<typeof useBatchWork>
