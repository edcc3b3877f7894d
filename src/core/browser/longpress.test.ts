/*
 * Mounts a button with the directive and moves a fake clock past its 750 ms, to see when the
 * handler runs, which handler that is, and what becomes of the click that ends the press.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h, withDirectives } from 'vue'
import { longpress } from './longpress'

function button(onLongpress: (event: Event) => void) {
  vi.useFakeTimers()
  const Button = (props: { press: (event: Event) => void }) => withDirectives(h('button'), [[longpress, props.press]])
  Button.props = ['press']
  return mount(Button, { props: { press: onLongpress } })
}

it('calls once for a press of 750 ms, and not again before the release', async () => {
  const press = vi.fn()
  const wrapper = button(press)
  await wrapper.trigger('touchstart')
  vi.advanceTimersByTime(750)
  // Browsers send this after a touch. The timer that has run out is still kept, so no second one
  // starts.
  await wrapper.trigger('mousedown')
  vi.advanceTimersByTime(750)
  expect(press).toHaveBeenCalledOnce()

  await wrapper.trigger('touchend')
  await wrapper.trigger('mousedown')
  // The click comes after 500 ms and clears the timer before it is due.
  vi.advanceTimersByTime(500)
  await wrapper.trigger('click')
  vi.advanceTimersByTime(750)
  expect(press).toHaveBeenCalledOnce()
})

it('calls what the element means now, and nothing once it is gone', async () => {
  const [first, second] = [vi.fn(), vi.fn()]
  const wrapper = button(first)
  await wrapper.setProps({ press: second })
  await wrapper.trigger('mousedown')
  vi.advanceTimersByTime(750)
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1])

  await wrapper.trigger('click')
  await wrapper.trigger('mousedown')
  // The timer still runs out, but the element's handler has been deleted by then.
  wrapper.unmount()
  vi.advanceTimersByTime(750)
  expect(second).toHaveBeenCalledOnce()
})

it('takes the click that ends a long press for none, and the next one as it is meant', async () => {
  const [press, click] = [vi.fn(), vi.fn()]
  const wrapper = button(press)
  // The click is swallowed by a listener on the window, which it reaches only from within the
  // document.
  document.body.append(wrapper.element)
  wrapper.element.addEventListener('click', click)
  // The second round shows that a swallowed click still frees the timer for the next press, though
  // the element never hears of that click.
  for (const [presses, clicks] of [
    [1, 0],
    [2, 0],
  ]) {
    await wrapper.trigger('mousedown')
    vi.advanceTimersByTime(750)
    await wrapper.trigger('click')
    expect([press.mock.calls.length, click.mock.calls.length]).toEqual([presses, clicks])
  }
  await wrapper.trigger('click')
  expect(click).toHaveBeenCalledOnce()
})
