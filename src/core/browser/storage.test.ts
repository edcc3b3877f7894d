/*
 * Checks what comes back for plain text, for records and for keys that are gone. Storage is
 * emptied before each test, so none sees another's entries.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { CookieStorage } from './storage'

beforeEach(() => localStorage.clear())

it('keeps text as it is, and records as JSON when options are given', () => {
  CookieStorage.set('ApiBaseUrl', 'http://a/api')
  // Without the options, String would store "[object Object]".
  CookieStorage.set('currentuser', { username: 'mia' }, { expires: 1 })
  expect(CookieStorage.get('ApiBaseUrl')).toBe('http://a/api')
  expect(CookieStorage.getJSON('currentuser')).toEqual({ username: 'mia' })

  CookieStorage.remove('currentuser')
  expect([CookieStorage.get('currentuser'), CookieStorage.getJSON('currentuser')]).toEqual([null, null])
})

it('gives text that is no JSON back as it is, and says so in the log', () => {
  // JSON.parse throws on "mia" and the catch logs it; the stub keeps that out of the test output.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  CookieStorage.set('user', 'mia')
  expect(CookieStorage.getJSON('user')).toBe('mia')
  expect(log).toHaveBeenCalled()
})
