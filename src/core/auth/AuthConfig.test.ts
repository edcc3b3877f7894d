/*
 * Pins down which authorization server belongs to a page or service address, and where that server
 * sends people back to. The expected values rest on the hosts and the client id in the deployment
 * settings.
 */
import { expect, it, vi } from 'vitest'
import { AuthConfig } from './AuthConfig'

const hosted = 'https://authentication.vantrel.example'

// For "reports-test", the label matches the report label with a stage, so "auth" and "test"
// replace it in front of the remaining labels. A host that merely ends in similar letters is not
// hosted, and its "test" stays an ordinary label.
it.each([
  ['https:', 'stage.vantrel.example', 'https://authstage.vantrel.example'],
  ['https:', 'reports-test.vantrel.example', 'https://authtest.vantrel.example'],
  ['https:', 'reports.vantrel.example', hosted],
  ['https:', 'acme.vantrel.example', 'https://authentication.acme.vantrel.example'],
  ['https:', 'vantrel.example', hosted],
  ['http:', 'fleet.customer.example', 'http://authentication.fleet.customer.example'],
  ['https:', 'test.notvantrel.example', 'https://authentication.test.notvantrel.example'],
  // What the person enters as the service's address may have a port.
  ['http:', 'dev.vantrel.example:8080', 'http://authdev.vantrel.example:8080'],
  ['http:', 'vantrel.localhost:5173', 'http://authentication.vantrel.localhost:5173'],
  ['https:', 'localhost', hosted],
  ['capacitor:', 'anything', hosted],
  ['file:', '', hosted],
])('%s//%s signs in at %s', (protocol, host, address) => {
  expect(AuthConfig.getAuthUrl(protocol, host)).toBe(address)
})

it.each([
  ['http://fleet.example:8080/#/login?redirect=/', 'browser', 'http://fleet.example:8080/#/auth'],
  ['https://fleet.example/client/index.html', 'browser', 'https://fleet.example/client/#/auth'],
  ['https://localhost/', 'device', 'https://app.vantrel.example'],
])('%s on a %s is sent back to %s', (page, platform, address) => {
  // The redirect address is built from the global location. The file name and the old route are
  // cut off, so "/client/index.html" becomes "/client/" with the new route behind it.
  vi.stubGlobal('location', new URL(page))
  expect(AuthConfig.getRedirectUri(platform)).toBe(address)
  expect(AuthConfig.getAuthQuery(platform)).toEqual([
    'client_id=Vantrel7Mobile',
    'response_type=code',
    'scope=VantrelApi%20offline_access%20openid',
    `redirect_uri=${encodeURIComponent(address)}`,
  ])
  vi.unstubAllGlobals()
})
