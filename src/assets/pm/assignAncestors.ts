import { allPages } from '../../core/api/allPages'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import type { DataRecord, Entity } from '../../core/types'
import type { ViewDefinition } from '../../core/views'
import { placeOf } from '../../screens/details/readRecord'
import { storeRecord } from '../../screens/details/storeRecord'

interface Assignment {
  pmId: number
  pm?: { parentPMId?: number | null } | null
  disposition?: { status?: { name: string } | null } | null
}

/** The PMs that the asset follows at present, and those that it has followed. */
const fetchAssignments = ({ service, resource }: ReturnType<typeof placeOf>, assetId: number) =>
  allPages((page) =>
    ApiService.fetchItemList<Assignment[]>(service, resource, {
      page,
      amount: 100,
      filter: allOf(equals('assetId', assetId)),
      expands: [{ name: 'PM' }, { name: 'Disposition.Status' }],
    }),
  )

const isActive = ({ disposition }: Assignment) => disposition?.status?.name === 'Active'

/**
 * Who follows a PM also follows the one that it belongs under, up to the topmost. Each is assigned after the one before,
 * as a copy of the stored assignment. The way leads past those that are followed already: an earlier save may have failed
 * above them.
 */
export async function assignAncestors(source: { view: ViewDefinition; entity: Entity }, assignment: DataRecord) {
  const assignments = await fetchAssignments(placeOf(source), assignment.assetId)
  // An assignment that has been ended takes no others along.
  if (!assignments.some((one) => one.pmId === assignment.pmId && isActive(one))) return

  const passed = new Set<number>()
  let isFollowed = false
  let pmId: number | null | undefined = assignment.pm?.parentPMId
  while (pmId && !passed.has(pmId)) {
    passed.add(pmId)
    const known = assignments.filter((one) => one.pmId === pmId)
    const followed = known.find(isActive)
    // Somebody has ended this assignment since, and with it those above.
    if (!followed && isFollowed && known.length) return
    isFollowed ||= Boolean(followed)
    const { pm } = followed ?? (await storeRecord(source, { ...assignment, pmId, [source.entity.primaryKey]: 0 }))
    if (!pm) throw new Error('The service has not said which PM comes next.')
    pmId = pm.parentPMId
  }
}
