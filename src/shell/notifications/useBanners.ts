import { ref, watch } from 'vue'
import { BANNERS_AT_ONCE, messages, showBanner } from '../../core/messages'
import { useNotifications, type NotificationRecipient } from '../../core/stores/notifications'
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

  watch(
    () => notifications.unreadNotifications,
    (unread, before) => {
      if (!unread || !before) return
      const known = new Set(before.map(({ notificationRecipientId }) => notificationRecipientId))
      const news = unread.filter(({ notificationRecipientId }) => !known.has(notificationRecipientId))
      for (const delivery of news.slice(0, BANNERS_AT_ONCE)) {
        showBanner(delivery.notificationMessage?.title || 'New message', () => void handleNotificationClick(delivery))
      }
    },
  )

  return { isOpening }
}
