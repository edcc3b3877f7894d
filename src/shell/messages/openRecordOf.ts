import { navigate } from '../../core/navigation'
import { useEntities } from '../../core/stores/entities'

/** Opens the record that a message is about. Rejects with words for people when there is none to open. */
export async function openRecordOf(entityId: number, referenceId?: number | null) {
  const { href } = location
  const entity = await useEntities().fetchEntityAdvanced({ entityId })
  // Without a key, the card would offer a new record.
  if (!entity || !referenceId) throw new Error('The record of this message is not available.')

  const card = `${entity.friendlyName.replaceAll(' ', '-').toLowerCase()}-details`
  // Whoever has gone elsewhere in the meantime stays there.
  if (location.href === href) await navigate.to(card, { contentId: referenceId })
}
