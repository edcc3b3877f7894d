import { equals } from '../../core/api/query'
import type { InputResource } from '../../core/schema'

const name = { field: 'name' }
const site = { field: 'site.name' }

/** The storerooms of a site for a drop-down, with the one that is chosen already wherever that is. */
export const storeroomsOf = (siteId?: number | null, partStoreId?: number | null): InputResource => ({
  service: 'inventory',
  resource: 'partstores',
  value: 'partStoreId',
  labels: {
    selected: { fields: [name, { text: ', ' }, site] },
    rows: [{ columns: [{ ...name, style: 'font-weight:bold;font-size:1.1em;' }] }, { columns: [site] }],
  },
  operation: {
    page: 1,
    amount: 100,
    orderBy: [{ field: 'name', dir: 'asc' }],
    expands: [{ name: 'Site' }],
    filter: { logic: 'or', filters: [equals('siteId', siteId), equals('partStoreId', partStoreId)] },
  },
})
