/*
 * Mounts LazyBlock in small templates and checks what the page around it can notice: that printing
 * goes ahead, and how much room a block holds while it loads. The second test relies on state that
 * outlives a mounted block, since a height measured under one name is found again by the next
 * block of that name.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { printPage } from '../../core/browser/printing'
import LazyBlock from './LazyBlock.vue'

it('keeps nobody from printing whose blocks were there from the start', async () => {
  const print = vi.fn()
  vi.stubGlobal('print', print)
  const template = '<LazyBlock at-once name="Summary"><p>Wipers</p></LazyBlock>'
  const block = mount({ components: { LazyBlock }, template })
  void printPage()
  await flushPromises()
  expect(print).toHaveBeenCalledTimes(1)
  block.unmount()
})

it('has as much room while it loads as it took the last time', async () => {
  // An ordinary function, because an arrow function can't be called with new. It reports 320 as
  // soon as something is observed, so the test needs no real layout.
  const Observer = vi.fn(function (this: object, report: (entries: object[]) => void) {
    const observe = () => report([{ borderBoxSize: [{ blockSize: 320 }] }])
    Object.assign(this, { observe, disconnect: () => {} })
  })
  vi.stubGlobal('ResizeObserver', Observer)

  const open = (name: string) => {
    const isRead = ref(false)
    const content = '<p v-if="isRead">Wipers</p><div v-else aria-label="Loading" />'
    const block = mount({
      components: { LazyBlock },
      setup: () => ({ isRead }),
      template: `<LazyBlock at-once name="${name}">${content}</LazyBlock>`,
    })
    const state = () => [block.attributes('style'), block.classes().includes('unmeasured')]
    return { block, isRead, state }
  }
  const first = open('Tasks')
  expect(first.state()).toEqual([undefined, true])
  first.isRead.value = true
  await nextTick()
  await nextTick()
  expect(first.state()).toEqual([undefined, false])
  first.block.unmount()

  const next = open('Tasks')
  expect(next.state()).toEqual(['min-height: 320px;', false])
  // The reserved height must go once the content is there, or a shorter content would keep an
  // empty gap below it.
  next.isRead.value = true
  await nextTick()
  await nextTick()
  expect(next.block.attributes('style')).toBeFalsy()
  expect(open('Parts').state()).toEqual([undefined, true])
})
