/*
 * Checks which authorization server belongs to the address of a page, and where people return to
 * after signing in.
 */
import { expect, it, vi } from 'vitest'
import { AuthConfig } from './AuthConfig'

// Stage names get "auth" put directly in front, others "authentication." with a dot. The name
// test.notvantrel.example lacks the dot before the domain, so it counts as one of the others.
// Local names and bare IP addresses lead to the default server.
it.each([
  ['https://stage.vantrel.example/health/', 'https://authstage.vantrel.example'],
  ['http://local.vantrel.example:8080/health/', 'http://authlocal.vantrel.example'],
  ['https://acme.vantrel.example/health/', 'https://authentication.acme.vantrel.example'],
  ['https://vantrel.example/health/', 'https://authentication.vantrel.example'],
  ['https://test.notvantrel.example/health/', 'https://authentication.test.notvantrel.example'],
  ['https://test.vantrel.example.evil.test/health/', 'https://authentication.test.vantrel.example.evil.test'],
  ['http://localhost:5173/health/', 'https://authdev.vantrel.example'],
  ['http://192.168.0.7:5173/health/', 'https://authdev.vantrel.example'],
  ['http://fleet.localhost:5173/health/', 'https://authdev.vantrel.example'],
])('%s signs in at %s', (page, server) => {
  expect(AuthConfig.getAuthUrl(new URL(page))).toBe(server)
})

it.each(['', 'index.html', '?code=theirs'])('leads back to the folder of the page, from "%s"', (rest) => {
  // The location is read at each call, so replacing it after the import works. File name and query
  // fall away, which leaves the same folder in all three cases.
  vi.stubGlobal('location', new URL(`https://fleet.example:8080/tools/health/${rest}`))
  expect(AuthConfig.getAuthQuery()).toEqual([
    'client_id=kpjvpui9CbqCdMhomrj',
    'response_type=code',
    'scope=VantrelApi%20offline_access%20openid',
    'redirect_uri=https%3A%2F%2Ffleet.example%3A8080%2Ftools%2Fhealth%2F',
  ])
  vi.unstubAllGlobals()
})
