/*
 * Stores the saved queries that lists offer: those that each kind of record defines for everybody,
 * and a few that belong to single users. Both go through one helper, which turns conditions into
 * the JSON text of a complete operation. Users have to exist before, since owners are looked up by
 * user name.
 */
import { expandsFor } from '../definitions/describe.ts'
import { type Condition, hasStatus, is, kindNamed } from '../definitions/kind.ts'
import { everybody, onlyMe, queryAvailabilities } from '../definitions/queries.ts'
import type { Records } from '../records.ts'

/** What people have saved, by their user names: the kind of record that it finds, and the conditions. */
const ownQueries: [owner: string, name: string, finds: string, availability: number, filters: Condition[]][] = [
  ['theo.lindqvist', 'Still Driving', 'Asset', everybody, [is('disposition_dispositionName', 'In Service')]],
  ['theo.lindqvist', 'Waiting for Parts', 'Task', onlyMe, [is('disposition_dispositionName', 'Blocked')]],
  ['maya.okafor', 'On the Radio', 'Asset', everybody, [{ field: 'Radio_Call_Sign', operator: 'isnotempty' }]],
  ['alice.novak', 'People at Work', 'Person', everybody, [hasStatus('Active')]],
]

export const fillQueries = (records: Records) => {
  const { add, find, kinds } = records
  for (const name of queryAvailabilities) add('QueryAvailability', { name })

  const addQuery = (name: string, finds: string, filters: Condition[], more: object) => {
    // Looked up among the kinds of these records, so a kind that a feature adds can have queries
    // too.
    const kind = kindNamed(finds, kinds)
    // It takes the place of the list's own query, so it also brings what the rows show.
    const shown = { orderBy: [{ field: kind.shownBy[0], dir: 'asc' }], expands: expandsFor(kind, kinds) }
    // The conditions are joined with 'and', and the order and expands stand beside the filter
    // within the same operation.
    const value = JSON.stringify({ operation: { filter: { logic: 'and', filters }, ...shown } })
    add('Query', { name, value, entityId: kind.entityId, ...more })
  }
  for (const { name: finds, queries } of kinds) {
    for (const [name, filters] of Object.entries(queries)) {
      // Without a person, the query belongs to the service itself and not to a user.
      addQuery(name, finds, filters, { personId: null, queryAvailabilityId: everybody })
    }
  }
  for (const [owner, name, finds, queryAvailabilityId, filters] of ownQueries) {
    addQuery(name, finds, filters, { personId: find('User', owner)?.personId, queryAvailabilityId })
  }
}
