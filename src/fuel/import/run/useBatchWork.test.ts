/*
 * Follows a batch through useBatchWork with a faked clock and a faked service, from the first
 * question to the end or to a refusal. Each test begins its work inside an effect scope, whose end
 * stops the poller.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import type { ImportBatch } from './importBatch'
import { useBatchWork } from './useBatchWork'

const begun: ImportBatch = {
  importBatchId: 4,
  importConfigId: 1,
  importActionId: 1,
  isProcessing: true,
  loadToStageCount: 0,
  successTransformCount: 0,
  errorTransformCount: 0,
  successImportCount: 0,
  errorImportCount: 0,
}
const size = { rows: 10, resultsOfRow: 1 }

let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  scope = effectScope()
})
afterEach(() => {
  // Stopping comes first, while the timers are still the faked ones that the poller has used.
  scope.stop()
  vi.useRealTimers()
})

function begin(beginning?: Promise<unknown>) {
  const work = scope.run(useBatchWork)
  if (!work) throw new Error('The scope has ended')
  const handleEnd = vi.fn()
  const handleFailure = vi.fn()
  // Both handlers are attached at once, so a rejection is recorded and doesn't surface as
  // unhandled.
  work.follow(begun, size, beginning).then(handleEnd, handleFailure)
  return { work, handleEnd, handleFailure }
}

it('asks on while the service fails, and tells the end ten seconds after it has heard of it', async () => {
  const ended = { ...begun, isProcessing: false, importActionId: 4 }
  const read = vi.spyOn(ApiService, 'get').mockRejectedValueOnce({ status: 500 }).mockResolvedValue(answer(ended))
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ actionName: 'Complete' }))
  const { work, handleEnd } = begin()
  // Lets the first question, asked without a pause, fail.
  await vi.advanceTimersByTimeAsync(0)
  expect([work.isAtWork.value, work.isUnheard.value]).toEqual([true, true])

  await vi.advanceTimersByTimeAsync(19_999)
  // The second question, at 10 s, hears that processing is over. The action is only fetched by the
  // next round at 20 s, so the end is not told yet.
  expect([read.mock.calls.length, work.isUnheard.value, handleEnd.mock.calls.length]).toEqual([2, false, 0])
  await vi.advanceTimersByTimeAsync(1)
  expect(handleEnd).toHaveBeenCalledExactlyOnceWith({ ...ended, importAction: { actionName: 'Complete' } })
  expect(work.isAtWork.value).toBe(false)
})

// Only a refusal ends the work. After a 500, or without any status, the importer may have begun
// all the same, so the batch is still followed.
it.each([
  [400, false],
  [500, true],
  [undefined, true],
])('goes by the status %s of the request that begins it: still at work %s', async (status, isAtWork) => {
  vi.spyOn(ApiService, 'get').mockResolvedValue(answer(begun))
  const { work, handleFailure } = begin(Promise.reject({ status }))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(work.isAtWork.value).toBe(isAtWork)
  expect(handleFailure).toHaveBeenCalledTimes(isAtWork ? 0 : 1)
})
