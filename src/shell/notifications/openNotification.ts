import { navigate } from '../../core/navigation'
import { useNotifications, type NotificationRecipient } from '../../core/stores/notifications'
import { openRecordOf } from './openRecordOf'

/** Opens the record that the message is about, else the message itself, whose page marks it as read. */
export async function openNotification(delivery: NotificationRecipient) {
  const { entityId, referenceId } = delivery.notificationMessage ?? {}
  if (!entityId) return navigate.to('notification-recipient-details', { contentId: delivery.notificationRecipientId })

  // A message whose record can't be opened stays unread.
  if (await openRecordOf(entityId, referenceId)) await useNotifications().markNotificationReceived(delivery)
}
