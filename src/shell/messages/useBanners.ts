/*
 * Compares each new list of unread notifications with the one before it by recipient id, and shows
 * a banner for every id that is new. Pressing a banner opens that notification; a failure there is
 * shown as an error message.
 */
import { watch } from 'vue'
import { messages, showBanner } from '../../core/messages'
import { useNotifications } from '../../core/stores/notifications'
import { openNotification } from './openNotification'

/** Announces messages as they arrive; those that were there before are no news. */
export function useBanners() {
  const notifications = useNotifications()

  watch(
    () => notifications.unreadNotifications,
    (unread, before) => {
      // The first list has none before it to compare with. An empty list does count as one, so the
      // next message is announced.
      if (!unread || !before) return
      const known = new Set(before.map(({ notificationRecipientId }) => notificationRecipientId))
      for (const delivery of unread) {
        if (known.has(delivery.notificationRecipientId)) continue
        showBanner(delivery.notificationMessage?.title || 'New message', () => {
          openNotification(delivery).catch(messages.showErrorMessage)
        })
      }
    },
  )
}
