import { expect, it, vi } from 'vitest'
import { ElementResizeObserver } from './elementResizeObserver'

it('marks the elements that it follows until it stops', () => {
  const platform = { observe: vi.fn(), unobserve: vi.fn(), disconnect: vi.fn() }
  let resize: (entries: object[]) => void = () => {}
  vi.stubGlobal(
    'ResizeObserver',
    class {
      /**
       * A constructor that returns an object makes `new` give that object, so the class under test
       * works with the spies. Keeping the callback lets the test report a size itself.
       */
      constructor(onResize: typeof resize) {
        resize = onResize
        return platform
      }
    },
  )
  const onResize = vi.fn()
  const observer = new ElementResizeObserver(onResize)
  const column = document.createElement('div')
  observer.observe(column)
  resize([{ contentRect: { width: 240 } }])

  expect(platform.observe).toHaveBeenCalledWith(column)
  expect(onResize).toHaveBeenCalledWith([{ contentRect: { width: 240 } }])
  expect(column).toHaveProperty('_resizeObserverId', expect.stringMatching(/^[\da-f]{4}$/))

  observer.disconnect()
  expect(platform.disconnect).toHaveBeenCalledOnce()
  expect(column).not.toHaveProperty('_resizeObserverId')
})
