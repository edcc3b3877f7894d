import { navigate } from '../../core/navigation'
import { useCards } from '../../core/stores/cards'
import { useEntities } from '../../core/stores/entities'

/**
 * Opens the record that a message is about, and answers whether it did: whoever has gone elsewhere in the meantime, or
 * doesn't want to leave what is not saved, stays there. Rejects with words for people when there is none that they may open.
 */
export async function openRecordOf(entityId: number, referenceId?: number | null) {
  const { href } = location
  const entity = await useEntities().fetchEntityAdvanced({ entityId })
  const card = entity && `${entity.friendlyName.replaceAll(' ', '-').toLowerCase()}-details`
  // Without a key, the card would offer a new record.
  if (!card || !referenceId || !useCards().isAllowed(card))
    throw new Error('The record of this message is not available.')

  return location.href === href && navigate.visit(card, { contentId: referenceId })
}
