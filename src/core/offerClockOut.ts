import { inTime } from './inTime'
import { messages } from './messages'
import { useTimeClock, workOf } from './stores/timeClock'

/** How long people wait for the clock before they may leave, in milliseconds. */
const PATIENCE = 20_000

/**
 * For whoever has finished their work, or leaves: their time would go on being booked. Rejects when they want to clock
 * out and can't.
 */
export async function offerClockOut(clockOut: () => Promise<unknown>) {
  const clock = useTimeClock()
  await inTime(clock.findOut(), PATIENCE).catch(console.error)
  const { clockedIn, currentTimeSegment: segment } = clock
  if (!clockedIn) return
  const work = segment && workOf(segment)
  const text = work ? `Time is still being booked on "${work}".` : 'Time is still being booked.'
  const buttons = { confirmButtonText: 'Clock Out', cancelButtonText: 'Stay Clocked In', isConfirmMain: true }
  const wantsOut = await messages.showConfirm(text, 'You are still clocked in', 'warning', buttons)
  // They may have clocked out elsewhere by then.
  if (wantsOut && clock.clockedIn) await clockOut()
}
