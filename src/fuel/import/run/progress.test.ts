/*
 * Checks how one answer of the importer moves the estimate within the phases that end at 33, 66
 * and 95.
 */
import { expect, it } from 'vitest'
import { nextEstimate } from './progress'

const batch = (loaded: number, transformed: number, failed: number, posted: number, refused: number) => ({
  importBatchId: 1,
  importConfigId: 1,
  importActionId: 1,
  isProcessing: true,
  loadToStageCount: loaded,
  successTransformCount: transformed,
  errorTransformCount: failed,
  successImportCount: posted,
  errorImportCount: refused,
})

// With two results of each row, 100 transformed are fewer than 2 * 100, so 33 only creeps to 34.
// Rows that failed to transform are not waited for in posting: 80 + 10 reaches the 90 that
// succeeded, so 70 stays.
it.each([
  ['creeps while rows are loaded', 0, batch(99, 0, 0, 0, 0), 1, 1],
  ['leaps once they are loaded, but through one phase only', 7, batch(100, 100, 0, 100, 0), 1, 33],
  ['creeps while they are transformed', 33, batch(100, 90, 9, 0, 0), 1, 34],
  ['counts those that make no sense', 33, batch(100, 90, 10, 0, 0), 1, 66],
  ['waits for two results of each row', 33, batch(100, 100, 0, 0, 0), 2, 34],
  ['creeps while results are posted', 66, batch(100, 90, 10, 50, 5), 1, 67],
  ['stays once all are posted', 70, batch(100, 90, 10, 80, 10), 1, 70],
  ['never says that it is complete', 95, batch(100, 90, 10, 50, 5), 1, 95],
])('%s', (_, estimate, answer, resultsOfRow, next) => {
  expect(nextEstimate(estimate, answer, { rows: 100, resultsOfRow })).toBe(next)
})
