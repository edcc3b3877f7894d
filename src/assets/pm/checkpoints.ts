import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { wordCase } from '../../core/text'
import type { QuerySort } from '../../core/types'

/** How an asset stands with a PM that it follows. */
export interface PmCheckpoint {
  assetPmCheckpointId: number
  pm: { name: string }
  checkpoint: { pmCheckpointTypeName: string }
}

export async function fetchCheckpoints(assetId: number, orderBy?: QuerySort[]) {
  const { data } = await ApiService.fetchItemList<PmCheckpoint[]>('maintenance', 'assetpmcheckpoints', {
    filter: allOf(equals('assetId', assetId)),
    expands: [{ name: 'Checkpoint' }, { name: 'PM' }],
    orderBy,
  })
  return data
}

/** "ComingDue" in words; "OK" has none. */
export const stateText = (name: string) => wordCase(name) || name

export const NO_PMS = 'No PMs assigned to this asset.'
