import { computed, shallowReactive, watch } from 'vue'
import { canCreate } from '../core/permissions'
import { componentNamed, resourceCreatedBy } from '../core/registry'
import { useEntities } from '../core/stores/entities'
import type { Entity } from '../core/types'
import type { RowAction, ViewDefinition } from '../core/views'

/** What the person may do with a row, beside opening it. */
export function useRowActions(list: Readonly<{ view: ViewDefinition; entity: Entity | null }>) {
  const known = computed(() => {
    // Stock changes by movements alone, which begin on its own record.
    const isPartInventory = list.entity?.entityName === 'Vantrel.PartInventory'
    return isPartInventory ? [] : (list.view.mobile?.actions ?? []).filter(({ action }) => componentNamed(action))
  })

  /** The kind of record that each action makes. Most are known already, so that no button vanishes under the finger. */
  const made = shallowReactive(new Map<string, Entity | null>())
  async function readMade(action: string) {
    const resource = resourceCreatedBy(action)
    if (resource) made.set(action, await useEntities().fetchEntity(resource))
  }
  watch(known, (actions) => actions.forEach(({ action }) => void readMade(action).catch(console.error)), {
    immediate: true,
  })

  return computed<RowAction[]>((before = []) => {
    const offered = known.value.filter(({ action }) => {
      const entity = made.get(action)
      return !entity || canCreate(entity)
    })
    // A new list of the same actions would draw all rows anew.
    const isSame = offered.length === before.length && offered.every((action, index) => action === before[index])
    return isSame ? before : offered
  })
}
