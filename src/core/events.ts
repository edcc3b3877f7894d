/** "global-save": the person pressed Save on a phone; blocks that keep data of their own save it now. */
type SharedEvent = 'global-save'
type Listener = () => void

const listeners = new Map<SharedEvent, Set<Listener>>()

/** Signals between parts of a screen that do not hold each other. Listeners run at once, in the order they came. */
export const EventBus = {
  on(event: SharedEvent, listener: Listener) {
    listeners.set(event, (listeners.get(event) ?? new Set()).add(listener))
  },

  off(event: SharedEvent, listener: Listener) {
    listeners.get(event)?.delete(listener)
  },

  emit(event: SharedEvent) {
    for (const listener of [...(listeners.get(event) ?? [])]) listener()
  },
}
