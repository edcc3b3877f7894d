import { onScopeDispose } from 'vue'
import { useAuth } from './stores/auth'
import { useEntities } from './stores/entities'
import type { EntityAction } from './types'

/** Tells all screens what has been done to a record of that kind, as "Vantrel.WorkOrder". */
export function announce(entityName: string, action: EntityAction['action'], itemId: number, source?: string) {
  const { items, updateEntityActions } = useEntities()
  // Screens that go by the kind's id have read it from there. Some kinds are no entity of the service, and have none.
  const known = items.find(({ entity }) => entity.entityName === entityName)
  updateEntityActions({ action, itemId, entity: { entityId: known?.entity.entityId ?? -1, entityName }, source })
}

/** Tells the screen of each change that any screen announces, for as long as it is shown. None is skipped. */
export function useEntityActions(handle: (action: EntityAction) => void) {
  const entities = useEntities()
  entities.$onAction(({ name, after }) => {
    if (name === 'updateEntityActions') after(() => handle(entities.actions[0]))
  })
}

/** Marks what was not done in this window: the others of the browser hear of it by themselves. */
const ELSEWHERE = 'elsewhere'

/** Tells all screens of this window what has been done in another one, or by a colleague. */
export const announceFromElsewhere = (entityName: string, action: EntityAction['action'], itemId: number) =>
  announce(entityName, action, itemId, ELSEWHERE)

/** Windows of the browser tell each other what people do in them. */
export function shareEntityActions() {
  const channel = new BroadcastChannel('entity-actions')
  channel.onmessage = ({ data: { entityName, action, itemId } }) => {
    // Behind the login page, screens would ask for what nobody answers.
    if (!useAuth().interrupted) announceFromElsewhere(entityName, action, itemId)
  }
  useEntityActions((action) => {
    if (action.action !== 'fetch' && action.source !== ELSEWHERE) channel.postMessage(action)
  })
  onScopeDispose(() => channel.close())
}
