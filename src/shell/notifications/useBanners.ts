import { ref, watch } from 'vue'
import { BANNERS_AT_ONCE, messages, showBanner } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import { useNotifications, type NotificationRecipient } from '../../core/stores/notifications'
import { announceFromElsewhere } from '../../core/useEntityActions'
import { openNotification } from './openNotification'

/** Announces messages as they arrive; those that were there before are no news. */
export function useBanners() {
  const notifications = useNotifications()
  /** The banner is gone as soon as it is tapped, and what it leads to can take its time. */
  const isOpening = ref(false)

  async function handleNotificationClick(delivery: NotificationRecipient) {
    isOpening.value = true
    try {
      await openNotification(delivery)
    } catch (failure) {
      messages.showErrorMessage(failure)
    } finally {
      isOpening.value = false
    }
  }

  /** What is said to have changed must not stand on the screen as it was. */
  async function showChange({ notificationMessage }: NotificationRecipient) {
    const { entityId, referenceId } = notificationMessage ?? {}
    if (!entityId || !referenceId) return
    const entity = await useEntities().fetchEntityAdvanced({ entityId })
    if (entity) announceFromElsewhere(entity.entityName, 'update', referenceId)
  }

  watch(
    () => notifications.unreadNotifications,
    (unread, before) => {
      if (!unread || !before) return
      const known = new Set(before.map(({ notificationRecipientId }) => notificationRecipientId))
      const news = unread.filter(({ notificationRecipientId }) => !known.has(notificationRecipientId))
      for (const delivery of news.slice(0, BANNERS_AT_ONCE)) {
        showBanner(delivery.notificationMessage?.title || 'New message', () => void handleNotificationClick(delivery))
        showChange(delivery).catch(console.error)
      }
    },
  )

  return { isOpening }
}
