/*
 * Checks the order of listeners and that leaving works, even from within a call.
 */
import { expect, it } from 'vitest'
import { EventBus } from './events'

it('calls listeners at once and in their order, until they leave', () => {
  const calls: string[] = []
  const first = () => {
    calls.push('first')
    // Leaves while the signal is still going round: second is called all the same, and the next
    // signal reaches second alone.
    EventBus.off('global-save', first)
  }
  const second = () => calls.push('second')
  EventBus.on('global-save', first)
  EventBus.on('global-save', second)

  EventBus.emit('global-save')
  EventBus.emit('global-save')
  EventBus.off('global-save', second)
  EventBus.emit('global-save')
  expect(calls).toEqual(['first', 'second', 'second'])
})
