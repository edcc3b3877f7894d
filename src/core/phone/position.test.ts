/*
 * Puts one faked `navigator` after another before `currentPosition` and expects the coordinates or
 * undefined, but never a rejection.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { currentPosition } from './position'

interface Device {
  getCurrentPosition: (tell: (answer: unknown) => void, refuse: (reason: unknown) => void) => void
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const yard = { latitude: 42.1, longitude: -71.5 }
it.each<[string, Device | null | undefined, typeof yard | undefined]>([
  ['that knows', { getCurrentPosition: (tell) => tell({ coords: yard }) }, yard],
  ['that refuses', { getCurrentPosition: (_, refuse) => refuse({ code: 1 }) }, undefined],
  ['that is never allowed to answer', { getCurrentPosition: () => {} }, undefined],
  ['that has switched it off', null, undefined],
  ['without such a service', undefined, undefined],
])('takes the position of a device %s', async (_, geolocation, position) => {
  // Undefined leaves the property out altogether, while null stays as a value: both must count as
  // no service.
  vi.stubGlobal('navigator', geolocation === undefined ? {} : { geolocation })
  const asked = currentPosition()
  // Runs the 8000 ms timer out, which alone settles the promise for the device that never answers.
  await vi.runAllTimersAsync()
  expect(await asked).toEqual(position)
})
