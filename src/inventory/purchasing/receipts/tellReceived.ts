import { messages } from '../../../core/messages'

/** So many fit a phone, above what has been received. */
const SHOWN = 3

/** For a receipt that one tap has made of all that was on order. */
export function tellReceived(received: string[]) {
  const rest = received.length - SHOWN
  const shown = rest > 0 ? [...received.slice(0, SHOWN), `and ${rest} more`] : received
  messages.showMessage('Received:', undefined, undefined, shown)
}
