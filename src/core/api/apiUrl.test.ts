/*
 * Checks which API address `apiUrl` derives from a page's address; a URL has the protocol and
 * hostname that it reads.
 */
import { expect, it } from 'vitest'
import { apiUrl } from './apiUrl'

// Ports are dropped, as 8443 in the first row. "reports" counts only as a whole name or before a
// stage, and only directly under the hosted domain: a longer host that merely contains it asks its
// own.
it.each([
  ['https://acme.vantrel.example:8443/', 'https://acme.vantrel.example/api'],
  ['http://fleet.customer.example/', 'http://fleet.customer.example/api'],
  ['https://reports.vantrel.example/', 'https://vantrel.example/api'],
  ['https://reports-test.vantrel.example/', 'https://test.vantrel.example/api'],
  ['https://reports.vantrel.example.evil.example/', 'https://reports.vantrel.example.evil.example/api'],
  ['https://reportsarchive.vantrel.example/', 'https://reportsarchive.vantrel.example/api'],
  ['https://localhost/', 'https://vantrel.example/api'],
  ['http://192.168.0.7:5173/', 'https://vantrel.example/api'],
  ['http://[fd00::7]:5173/', 'https://vantrel.example/api'],
  ['capacitor://localhost/', 'https://vantrel.example/api'],
  ['file:///index.html', 'https://vantrel.example/api'],
  ['https://app.vantrel.example/', 'https://vantrel.example/api'],
])('a page at %s asks %s', (page, api) => {
  expect(apiUrl(new URL(page))).toBe(api)
})
