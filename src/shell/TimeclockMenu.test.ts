/*
 * Drives the time clock menu against a spied service: the running timer, the mark on the current
 * activity, and clocking in and out. Each test fills the time clock store first and then mounts
 * the menu, which is read through the document's body because its content is drawn outside the
 * wrapper. Time is faked, so seconds pass only when a test advances them.
 */
import { DOMWrapper, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import { toasts } from '../core/messages'
import { useTimeClock } from '../core/stores/timeClock'
import TimeclockMenu from './TimeclockMenu.vue'

const body = new DOMWrapper(document.body)
const timer = () => body.find('[role=timer]').text()
/**
 * Compares the whole text, and gives undefined when no row has it, which is how a missing Clock
 * Out is detected.
 */
const row = (text: string) => body.findAll('.q-item, .q-btn').filter((item) => item.text() === text)[0]

/** Clocked into training since so many seconds. */
const segment = (seconds: number) => ({
  startTime: new Date(Date.now() - seconds * 1000),
  endTime: null,
  laborActivityId: 2,
  timeManagerId: 1,
})

async function open() {
  // Puts a button of the same type as the buttonType prop on the page before the mount, and clears
  // away what the test before has left there.
  document.body.innerHTML = '<button data-button-type="clock" />'
  const menu = mount(TimeclockMenu, {
    props: {
      modelValue: true,
      buttonType: 'clock',
      'onUpdate:modelValue': (modelValue: boolean) => menu.setProps({ modelValue }),
    },
    attachTo: document.body,
  })
  await flushPromises()
  return menu
}

// The list of toasts belongs to the module and outlives a fresh Pinia, so it is emptied by hand.
// The clock is faked before any segment works out its start from Date.now().
beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  toasts.length = 0
  useTimeClock().isKnown = true
  useTimeClock().laborActivities = [
    { laborActivityId: 1, code: 'L10', name: 'Cleaning' },
    { laborActivityId: 2, code: 'L20', name: 'Training' },
  ]
})
afterEach(() => vi.useRealTimers())

it.each([
  [3_725, '1:02:05', '1:02:06'],
  // Begun in the future, as the service's clock has it.
  [-20, '0:00:00', '0:00:00'],
])('counts on from %s seconds', async (seconds, now, later) => {
  useTimeClock().currentTimeSegment = segment(seconds)
  await open()
  expect(body.text()).toContain('L20 - Training')
  expect(timer()).toBe(now)
  await vi.advanceTimersByTimeAsync(1000)
  expect(timer()).toBe(later)
})

it('marks what is running, which a tap does not begin anew', async () => {
  const clockIn = vi.spyOn(ApiService, 'clockInIndirectLabor')
  useTimeClock().currentTimeSegment = segment(60)
  await open()
  await row('L20 - Training').trigger('click')
  expect(row('L20 - Training').attributes('aria-current')).toBe('true')
  expect(clockIn).not.toHaveBeenCalled()
})

it('clocks in once, however often it is asked while that is on its way', async () => {
  const clockIn = vi.spyOn(ApiService, 'clockInIndirectLabor')
  let arrive = () => {}
  // The answer is held back until arrive is called, so that all the taps below fall into the time
  // in which the first request is under way.
  clockIn.mockReturnValue(new Promise((resolve) => (arrive = () => resolve(answer(segment(0))))))
  const menu = await open()
  expect(row('Clock Out')).toBeUndefined()
  const training = row('L20 - Training')
  await training.trigger('click')
  await training.trigger('click')
  // Opens the menu again in case the first tap has closed it, so that another activity can be
  // tried as well.
  await menu.setProps({ modelValue: true })
  await row('L10 - Cleaning').trigger('click')
  // One call in all, with the id of Training: neither the second tap nor the one on Cleaning got
  // through.
  expect(clockIn.mock.calls).toEqual([[2]])

  arrive()
  await flushPromises()
  expect(toasts.map(({ text }) => text)).toEqual(['Clocked in!'])
})

it('says so when clocking out fails, and lets the person try again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  useTimeClock().currentTimeSegment = segment(60)
  const clockOut = vi.spyOn(ApiService, 'clockOut').mockRejectedValueOnce(new Error('away'))
  // Whoever asks for the segments after the failure gets one without an end, so the person still
  // counts as clocked in and Clock Out stays on offer.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => answer([segment(60)]))
  const menu = await open()
  await row('Clock Out').trigger('click')
  await flushPromises()
  expect(toasts).toMatchObject([{ type: 'error', text: 'away' }])

  // The rejection was for one call only; from here on the service answers with a segment that has
  // ended.
  clockOut.mockResolvedValue(answer({ ...segment(60), endTime: new Date() }))
  await menu.setProps({ modelValue: true })
  await row('Clock Out').trigger('click')
  await flushPromises()
  expect(toasts.at(-1)?.text).toBe('Clocked out!')
})
