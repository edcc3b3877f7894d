import { messages } from '../../../core/messages'

/** A phone has room for so many lines above the new receipt. */
const SHOWN = 3

/** Says what stands in a receipt that one tap has made of all that was on order. */
export function tellReceived(received: string[]) {
  const rest = received.length - SHOWN
  const shown = rest > 0 ? [...received.slice(0, SHOWN), `and ${rest} more`] : received
  messages.showMessage('Received:', undefined, undefined, shown)
}
