/*
 * Lets people save searches and keep them to themselves or offer them to everybody, with one card
 * for the list and one for the details. A new query starts out private and owned by whoever makes
 * it; after that, shownTo decides who sees it and isOwn who may change it.
 */
import { type Card, detailsCard, listCard } from './card.ts'
import { everyone, field, isTheirs, kind, lookUp, text } from './kind.ts'

/** Who is offered a saved query; by their ids, from 1. */
export const queryAvailabilities = ['Only Me', 'Everybody']
/**
 * The position gives the id, so Only Me is 1 and Everybody 2; another order would change who sees
 * the queries already stored.
 */
export const [onlyMe, everybody] = queryAvailabilities.map((_, index) => index + 1)

const conditions = field('InputAdvancedFilter', 'string', {
  control: { resource: { showFilter: true, showOrdering: true } },
})

/** What people look for again and again. */
export const queryKinds = [
  kind('QueryAvailability', 'entities', 'queryAvailabilities', { shownBy: ['name'] }),
  kind('Query', 'entities', 'queries', {
    entityId: 304,
    shownBy: ['name'],
    may: { create: everyone, update: everyone, delete: [] },
    // Anyone else gets undefined, which existing in editing.ts answers with a 404, as if there
    // were no such query.
    shownTo: (query, person) =>
      query.queryAvailabilityId === everybody || isTheirs(query, person) ? query : undefined,
    isOwn: isTheirs,
    fields: {
      name: text('Name', { required: true, column: true }),
      entityId: lookUp('Kind of Record', 'Entity', { required: true, column: true }),
      queryAvailabilityId: lookUp('Offered To', 'QueryAvailability', {
        required: true,
        column: true,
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
]

export const queryCards: Card[] = [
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
    more: { specificationsView: 'QuerySpecifications', commands: [{ name: 'ViewQueryCommand' }] },
  }),
]
