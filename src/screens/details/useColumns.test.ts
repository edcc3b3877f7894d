/*
 * Drives the column layout without a real one: widths and heights come from `sizes`, and calling
 * `measure` stands for the browser's report of a new size.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import { useColumns } from './useColumns'

it('puts each part where the page ends first, and leaves it in that column', async () => {
  let measure = () => {}
  const Observer = vi.fn(function (this: object, callback: () => void) {
    measure = callback
    Object.assign(this, { observe: () => {}, disconnect: () => {} })
  })
  // Must come before `useColumns` runs, which creates its observer at once.
  vi.stubGlobal('ResizeObserver', Observer)

  const screen = document.createElement('div')
  const sizes = { width: 1500, heights: [90, 300, 100, 50, 40] }
  Object.defineProperty(screen, 'clientWidth', { get: () => sizes.width })
  sizes.heights.forEach((_, index) => {
    const part = screen.appendChild(document.createElement('section'))
    Object.defineProperty(part, 'offsetHeight', { get: () => sizes.heights[index] })
  })
  screen.children[0].classList.add('whole')
  const scope = effectScope()
  const body = shallowRef<HTMLElement | null>(null)
  const columns = scope.run(() => useColumns(body))
  // Set only now, as the watcher reacts to a change and runs after the next flush.
  body.value = screen
  await nextTick()
  const places = () => {
    measure()
    return [...screen.querySelectorAll('section')].map(({ style }) => style.gridArea)
  }

  // 1500 / 720 gives two columns. After the whole part, the second fills column 1 to 391, so the
  // rest fit into column 2, which ends at 281.
  expect(places()).toEqual(['1 / 1 / 91 / -1', '91 / 1 / 391', '91 / 2 / 191', '191 / 2 / 241', '241 / 2 / 281'])
  expect(columns?.value).toBe(2)
  sizes.heights[2] = 900
  // Column 1 now ends first, at 391, yet the last two stay in column 2.
  expect(places().slice(2)).toEqual(['91 / 2 / 991', '991 / 2 / 1041', '1041 / 2 / 1081'])
  sizes.width = 800
  measure()
  expect(columns?.value).toBe(1)
  scope.stop()
})
