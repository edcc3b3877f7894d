import { allPages } from '../../core/api/allPages'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import type { DataRecord, Entity } from '../../core/types'
import type { ViewDefinition } from '../../core/views'
import { placeOf } from '../../screens/details/readRecord'
import { storeRecord } from '../../screens/details/storeRecord'

/** The keys of the PMs that the asset follows at present. */
async function fetchFollowed({ service, resource }: ReturnType<typeof placeOf>, assetId: number) {
  const filter = allOf(equals('disposition.status.name', 'Active'), equals('assetId', assetId))
  const assignments = await allPages((page) =>
    ApiService.fetchItemList<{ pmId: number }[]>(service, resource, { page, amount: 100, filter }),
  )
  return new Set(assignments.map(({ pmId }) => pmId))
}

/**
 * Who follows a PM also follows the one that it belongs under, up to the topmost. Each is assigned after the one before,
 * as a copy of the stored assignment.
 */
export async function assignAncestors(source: { view: ViewDefinition; entity: Entity }, assignment: DataRecord) {
  const followed = await fetchFollowed(placeOf(source), assignment.assetId)
  // An assignment that has been ended takes no others along.
  if (!followed.has(assignment.pmId)) return

  let pmId: number | null | undefined = assignment.pm?.parentPMId
  while (pmId && !followed.has(pmId)) {
    const { pm } = await storeRecord(source, { ...assignment, pmId, [source.entity.primaryKey]: 0 })
    if (!pm) throw new Error('The service has not said which PM comes next.')
    followed.add(pmId)
    pmId = pm.parentPMId
  }
}
