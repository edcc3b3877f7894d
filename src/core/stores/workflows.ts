import { defineStore } from 'pinia'
import { allPages } from '../api/allPages'
import { ApiService } from '../api/ApiService'
import { referenceList } from '../referenceList'
import type { Disposition, Entity, QueryOperation } from '../types'

/** Says that an entity's workflow has the disposition. */
interface DispositionMapping {
  entity: Pick<Entity, 'entityName'>
  disposition: Disposition
}

/** The workflows: which dispositions and statuses a kind of record goes through. */
export const useWorkflows = defineStore('workflows', () => {
  const { items, status, fetch: fetchAllStates } = referenceList(readAllMappings)
  /** Reads only what the service hands out at once. */
  const { fetch: fetchState } = referenceList(async () => (await readMappings()).data, status, items)

  /** This look-up and the next two take an entity's name without "Vantrel.". */
  const dispositionMappings = (entityName: string) =>
    items.value?.filter(({ entity }) => entity.entityName === `Vantrel.${entityName}`) ?? []
  const dispositions = (entityName: string) => dispositionMappings(entityName).map(({ disposition }) => disposition)
  const statuses = (entityName: string) => {
    const byId = new Map<number, Disposition['status']>()
    for (const { status } of dispositions(entityName)) if (!byId.has(status.statusId)) byId.set(status.statusId, status)
    return [...byId.values()]
  }

  return {
    items,
    status,
    fetchAllStates,
    dispositionMappings,
    dispositions,
    statuses,
    // For others, as all of `offered/`.
    fetchState,
  }
})

const readMappings = (paging: Pick<QueryOperation, 'amount' | 'page'> = {}) =>
  ApiService.fetchItemList<DispositionMapping[]>('entities', 'entitydispositionmappings', {
    expands: [{ name: 'Disposition', expands: [{ name: 'Status' }] }, { name: 'Entity' }],
    ...paging,
  })

export const readMappingsPage = (page: number) => readMappings({ amount: 1000, page })
const readAllMappings = () => allPages(readMappingsPage)
