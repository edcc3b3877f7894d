import { shallowRef } from 'vue'
import { inTime } from '../../core/inTime'
import { messages } from '../../core/messages'
import {
  existingItemLogic,
  newItemLogic,
  type OverlayAction,
  type OverlayAnswer,
  type OverlayRequest,
} from '../../core/newItemLogic'
import type { CardParameters, DataRecord } from '../../core/types'
import { useNewestRequest } from '../../core/useNewestRequest'
import type { ViewDefinition } from '../../core/views'

interface Options {
  view: ViewDefinition
  parameters: () => CardParameters
  /** Leaves the screen. */
  close: () => void
}

/** What a record that is opened from another one asks first, while an overlay takes the place of its screen. */
export function useOverlayActions({ view, parameters, close }: Options) {
  const overlay = shallowRef<OverlayRequest>()
  const beginRequest = useNewestRequest()
  let settle: (fields: DataRecord) => void

  /** Resolves with the fields that a new record starts with, once the person has settled them. */
  async function askFirst(): Promise<DataRecord> {
    const { relatedItem, contentId } = parameters()
    if (!relatedItem) return {}
    const isCurrent = beginRequest()
    const findActions = contentId ? existingItemLogic : newItemLogic
    const actions = await inTime(findActions(view, relatedItem))
    return new Promise((resolve) => {
      settle = resolve
      if (isCurrent()) actions.forEach(act)
    })
  }

  function act(action: OverlayAction) {
    if ('schema' in action) overlay.value = action
    else if ('message' in action) messages.showMessage(action.message, action.action === 'warn' ? 'warning' : undefined)
    else handleOverlayAction(action)
  }

  function handleOverlayAction({ action, item = {} }: OverlayAnswer) {
    // The person may still decide to stay.
    if (action === 'close') return close()
    overlay.value = undefined
    settle(item)
  }

  return { overlay, askFirst, handleOverlayAction }
}
