/*
 * Reads a stocked part, its stored levels and the permission to save, and turns them into one
 * editable state with a snapshot of what was stored. What was typed is the difference between the
 * two, worked out on demand. Before a save, catchUp reads again, lays the typed changes over the
 * newer levels and puts that state in place of the old one.
 */
import { reactive } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { canSave } from '../../core/permissions'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { createOthersChanges } from '../../screens/saving/othersChanges'
import {
  changedLevels,
  type EditedLevels,
  keptLevels,
  quantitiesOf,
  type RestockLevel,
  stockingLevels,
  takeLevels,
} from './restockLevel'

/** The stored levels of one part in a storeroom, for whoever changes them. */
export function useEditedLevels(partInventoryId: number) {
  const entities = useEntities()
  const { answer, failed, load } = useAnswer(read)

  async function read() {
    const [{ data: partInventory }, { data: stored }, entity] = await Promise.all([
      ApiService.fetchItem<DataRecord>('inventory', 'partinventories', partInventoryId, {
        expands: [{ name: 'Part' }],
      }),
      ApiService.fetchItemList<RestockLevel[]>('inventory', 'partrestocklevels', {
        filter: allOf(equals('partInventoryId', partInventoryId)),
        orderBy: [{ field: 'month', dir: 'asc' }],
      }),
      entities.requireEntity({ entityName: 'Vantrel.PartInventory' }),
    ])
    const wasMonthly = partInventory.hasMonthlyRestockLimits === true
    // The single level starts with 0 and 0 whatever is stored. Unless the part is kept by month,
    // January's quantities replace them: 2 and 5 stored for month 1 become 2 and 5 here.
    const levels = stockingLevels(partInventoryId, stored)
    // A single level is kept for each month.
    if (!wasMonthly) Object.assign(levels.singleLevel, quantitiesOf(levels.monthlyLevels[0]))
    const edited: EditedLevels = reactive({ isMonthly: wasMonthly, levels })
    // The snapshot is a separate flat record, so later typing into edited leaves it unchanged.
    return { partInventory, wasMonthly, isReadonly: !canSave(entity, true), edited, known: keptLevels(edited) }
  }
  void load()

  // Empty until the first read has succeeded; typed() is empty then as well.
  const known = () => answer.value?.known ?? {}
  const typed = () => (answer.value ? changedLevels(answer.value.edited, known()) : {})
  const others = createOthersChanges({
    schema: () => ({
      name: 'stocking-levels',
      properties: Object.fromEntries(Object.keys(known()).map((title) => [title, { title }])),
    }),
    known,
    typed,
  })

  async function readAnew() {
    const newer = await read()
    others.notice(newer.known)
    // typed() still compares the old edited state with the old snapshot here. Once answer holds
    // the newer state, that difference would be lost, so the assignment has to come last.
    takeLevels(newer.edited, typed())
    answer.value = newer
  }

  /** Before the levels are stored: takes over what others have changed. */
  const catchUp = () => others.takeOver(readAnew)

  return { answer, failed, load, catchUp }
}
