import { relatedBlock } from '../../definitions/related.ts'

export const estimateRows = [
  ['workEstimateIdentifier', 'estimatedCost'],
  ['description'],
  ['asset.primaryAssetIdentifier', 'disposition.dispositionName'],
]

/** For the screen of what was estimated, or ordered after that. */
export const estimatesOf = (by: string) =>
  relatedBlock(
    { lists: 'WorkEstimate', by, rows: estimateRows, orderBy: 'workEstimateId', canAdd: false },
    'work-estimate-details',
  )
