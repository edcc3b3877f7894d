import type { ImportBatch } from './importBatch'

/** How much of an import there is, as far as that is known before. */
export interface ImportSize {
  /** In the file. */
  rows: number
  /** How many records each row brings: a usage, a reading, or both. */
  resultsOfRow: number
}

/** In per cent, where each phase ends. The last one is never told to be complete: it has ended then. */
const [LOADED, TRANSFORMED, POSTED] = [33, 66, 95]

/** Creeps along within a phase, and leaps to its end. Each answer moves it through one phase at most. */
export function nextEstimate(estimate: number, batch: ImportBatch, { rows, resultsOfRow }: ImportSize) {
  const { loadToStageCount, successTransformCount, errorTransformCount, successImportCount, errorImportCount } = batch
  if (estimate < LOADED) return loadToStageCount < rows ? estimate + 1 : LOADED
  if (estimate < TRANSFORMED) {
    const transformed = successTransformCount + errorTransformCount
    return transformed < resultsOfRow * loadToStageCount ? estimate + 1 : TRANSFORMED
  }
  const isPosting = successImportCount + errorImportCount < successTransformCount
  return estimate < POSTED && isPosting ? estimate + 1 : estimate
}
