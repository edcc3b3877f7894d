import { useEntities } from './stores/entities'
import type { EntityAction } from './types'

/** Tells the screen of each change that any screen announces, for as long as it is shown. None is skipped. */
export function useEntityActions(handle: (action: EntityAction) => void) {
  const entities = useEntities()
  entities.$onAction(({ name, after }) => {
    if (name === 'updateEntityActions') after(() => handle(entities.actions[0]))
  })
}
