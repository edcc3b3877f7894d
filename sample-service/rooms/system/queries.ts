/*
 * Defines saved queries and who is offered them, and seeds them from two sources: the queries that
 * kinds declare themselves, and a short list that belongs to named people. Both go through
 * addQuery, which stores the conditions as JSON text together with the order and the expansions.
 * The availability ids worked out at the top are used in seeding, in shownTo and as the start
 * value of a new query, so they must match the stored records.
 */
import { detailsCard, listCard } from '../../definitions/card.ts'
import { expandsFor } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  type Condition,
  everyone,
  field,
  hasStatus,
  is,
  isTheirs,
  kind,
  kindNamed,
  lookUp,
  text,
} from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { userNamed } from '../../rights.ts'

/** Who is offered a saved query; by their ids, from 1. */
const queryAvailabilities = ['Only Me', 'Everybody']
/**
 * Only Me becomes 1 and Everybody 2. This fits the records only while fill adds the names in the
 * same order and numbering starts at 1, so a further choice belongs at the end of the list.
 */
const [onlyMe, everybody] = queryAvailabilities.map((_, index) => index + 1)

const conditions = field('InputAdvancedFilter', 'string', {
  control: { resource: { showFilter: true, showOrdering: true } },
})

/** What people have saved, by their user names: the kind of record that it finds, and the conditions. */
const ownQueries: [owner: string, name: string, finds: string, availability: number, filters: Condition[]][] = [
  ['theo.lindqvist', 'Still Driving', 'Asset', everybody, [is('disposition_dispositionName', 'In Service')]],
  ['theo.lindqvist', 'Waiting for Parts', 'Task', onlyMe, [is('disposition_dispositionName', 'Blocked')]],
  ['maya.okafor', 'On the Radio', 'Asset', everybody, [{ field: 'Radio_Call_Sign', operator: 'isnotempty' }]],
  ['alice.novak', 'People at Work', 'Person', everybody, [hasStatus('Active')]],
  ['piotr.zielak', 'Running Low', 'PartInventory', onlyMe, [{ field: 'quantity', operator: 'lt', value: 20 }]],
]

const fill = (records: Records) => {
  const { add, kinds } = records
  for (const name of queryAvailabilities) add('QueryAvailability', { name })

  const addQuery = (name: string, finds: string, filters: Condition[], more: object) => {
    const kind = kindNamed(finds, kinds)
    // A saved query takes the place of the list's own, so it also brings what the rows show.
    const shown = { orderBy: [{ field: kind.shownBy[0], dir: 'asc' }], expands: expandsFor(kind, kinds) }
    // The order and expansions stand beside the filter, not inside it. For Running Low the filter
    // holds the one condition that quantity is less than 20.
    const value = JSON.stringify({ operation: { filter: { logic: 'and', filters }, ...shown } })
    add('Query', { name, value, entityId: kind.entityId, ...more })
  }
  // Queries declared by a kind have no owner, so they are visible only because they are offered to
  // everybody.
  for (const { name: finds, queries } of kinds) {
    for (const [name, filters] of Object.entries(queries)) {
      addQuery(name, finds, filters, { personId: null, queryAvailabilityId: everybody })
    }
  }
  for (const [owner, name, finds, queryAvailabilityId, filters] of ownQueries) {
    // The owner is stored by personId, looked up from the user name; a name that finds nobody
    // leaves it undefined.
    addQuery(name, finds, filters, { personId: userNamed(owner, records)?.personId, queryAvailabilityId })
  }
}

/** What people look for again and again. */
export const queries: Feature = {
  kinds: [
    kind('QueryAvailability', 'entities', 'queryAvailabilities', { shownBy: ['name'] }),
    kind('Query', 'entities', 'queries', {
      entityId: 304,
      shownBy: ['name'],
      may: { create: everyone, update: everyone, delete: [] },
      // Owners see their queries whatever the availability, and others see only those for
      // everybody: Waiting for Parts is returned to theo.lindqvist but is undefined for
      // maya.okafor.
      shownTo: (query, person) =>
        query.queryAvailabilityId === everybody || isTheirs(query, person) ? query : undefined,
      isOwn: isTheirs,
      fields: {
        name: text('Name', { required: true, column: true }),
        entityId: lookUp('Kind of Record', 'Entity', { required: true, column: true }),
        queryAvailabilityId: lookUp('Offered To', 'QueryAvailability', {
          required: true,
          column: true,
          // A new query stays with its owner until the choice is changed.
          initially: () => onlyMe,
        }),
        personId: lookUp('Owner', 'Person', {
          readonly: true,
          column: true,
          initially: ({ personId }) => personId,
        }),
        value: conditions('Conditions'),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'queries-list',
      title: 'Saved Queries',
      for: everyone,
      section: 'admin',
      icon: 'find',
      lists: 'Query',
      rows: [['name'], ['entity.friendlyName', 'queryAvailability.name'], ['person.firstName', 'person.lastName']],
      orderBy: 'name',
    }),
    detailsCard({
      shows: 'Query',
      for: everyone,
      commands: [{ name: 'ViewQueryCommand' }],
      more: { specificationsView: 'QuerySpecifications' },
    }),
  ],
  fill,
}
