import { messages } from './messages'
import { useTimeClock } from './stores/timeClock'

/**
 * For whoever has finished their work, or leaves: their time would go on being booked. Rejects when it does so against
 * their will.
 */
export async function offerClockOut(clockOut: () => Promise<unknown>) {
  const { clockedIn, currentTimeSegment: segment } = useTimeClock()
  if (!clockedIn) return
  const work = segment?.task?.name ?? segment?.laborActivity?.name
  const text = work ? `Time is still being booked on "${work}".` : 'Time is still being booked.'
  const buttons = { confirmButtonText: 'Clock Out', cancelButtonText: 'Stay Clocked In' }
  if (await messages.showConfirm(text, 'You are still clocked in', 'warning', buttons)) await clockOut()
}
