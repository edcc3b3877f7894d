/*
 * Checks which request `store` sends for a change of one value, with spies in place of the
 * `ApiService` methods. One test takes a kind whose service and resource come from a schema, the
 * other runs a kind with fixed names through a table of old and new values.
 */
import { expect, it, vi } from 'vitest'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { storedGlValues } from './glSpecValues'

it('names the keys of a served site as its resource does', async () => {
  const place = { service: 'accounting', resource: 'VendorStoreSiteGlSpecValues' }
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ name: '', properties: {}, ...place }))
  const create = vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer({}))
  await storedGlValues('Vantrel.VendorStoreSite', { vendorStoreSiteId: 12 }).store(undefined, 4)
  // `place` lists the service before the resource, and that is the order in which they are passed.
  // The row key is 0 because there is no row yet.
  expect(create).toHaveBeenCalledWith(...Object.values(place), {
    glSpecAllowedValueId: 4,
    vendorStoreSiteId: 12,
    vendorStoreSiteGlSpecValueId: 0,
  })
})

// Where the third entry is missing, nothing may be sent.
it.each<[from: number | null, to: number | null, request?: unknown[]]>([
  [3, 4, ['update', 'AssetGlSpecValues', 9, { glSpecAllowedValueId: 4, AssetId: 12, AssetGlSpecValueId: 9 }]],
  [3, 3],
  [3, null, ['delete', 'AssetGlSpecValues', 9]],
  [null, 4, ['create', 'AssetGlSpecValues', { glSpecAllowedValueId: 4, AssetId: 12, AssetGlSpecValueId: 0 }]],
  [null, null],
])('sends what leads from the value %s to %s', async (from, to, request) => {
  const requests: unknown[][] = []
  for (const action of ['create', 'update', 'delete'] as const) {
    vi.spyOn(ApiService, `${action}Item`).mockImplementation(async (_: string, ...sent: unknown[]) => {
      // The service is left out, so each expected request starts with the action and the resource.
      requests.push([action, ...sent])
      return answer({})
    })
  }
  const row = from
    ? { assetGlSpecValueId: 9, glSpecAllowedValueId: from, glSpecAllowedValue: { glSpecId: 1 } }
    : undefined
  await storedGlValues('Vantrel.Asset', { assetId: 12 }).store(row, to)
  expect(requests).toEqual(request ? [request] : [])
})
