/*
 * Feeds user agents to the device store and checks the type and flags it derives, both in the
 * returned object and in the store.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { useDevice } from './device'

/**
 * Each row names only the flags that are true; spread first, this makes a wrongly set flag fail.
 */
const none = { isDesktop: false, isMobile: false, isPhone: false, isTablet: false, isIos: false, isAndroid: false }

/**
 * Used twice: without touch points it is a desktop, with 5 a tablet, whose 'Mac OS' the store then
 * counts as iOS.
 */
const mac = '(Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 Version/18.0 Safari/605.1.15'

it.each([
  ['(Windows NT 10.0; Win64; x64) Chrome/140.0 Safari/537.36', 'desktop', { isDesktop: true }],
  [
    '(iPhone; CPU iPhone OS 18_0 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148',
    'mobile',
    { isMobile: true, isPhone: true, isIos: true },
  ],
  [
    '(Linux; Android 14; SM-X710) AppleWebKit/537.36 Chrome/140.0 Safari/537.36',
    'tablet',
    { isMobile: true, isTablet: true, isAndroid: true },
  ],
  [mac, 'desktop', { isDesktop: true }],
  [mac, 'tablet', { isMobile: true, isTablet: true, isIos: true }, 5],
])('tells the device of %s as a %s', async (system, deviceType, flags, fingers = 0) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(`Mozilla/5.0 ${system}`)
  // Only by these two does an iPad differ from a Mac.
  Object.assign(navigator, { standalone: false })
  vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(fingers)
  setActivePinia(createPinia())
  // Holds for the desktop rows too, since nothing has been read yet.
  expect(useDevice().isTablet).toBe(true)
  expect(await useDevice().getDeviceInformation()).toMatchObject({ ...none, ...flags, deviceType })
  expect(useDevice()).toMatchObject({ ...none, ...flags, deviceType })
})
