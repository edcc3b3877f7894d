// @vitest-environment node
import { expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

// Campaigns 2 and 3 are the second and third that the fill adds: one 'Not Submitted', one
// 'Submitted'. The first choice has to replace the assets filled in for 'Varnholt', so exactly
// five mowers may remain, and it has to leave its query in operationJson. The same choice for
// campaign 3 is refused with 400.
it('chooses the assets of a campaign by a query, until it is submitted', async () => {
  const call = callerOf(createService(), 'maya.okafor')
  const where = (field: string, value: unknown) => ({ filter: { filters: [{ field, operator: 'eq', value }] } })
  const choose = (campaignId: number) =>
    call('POST', `maintenance/CampaignAssets/saveMultipleForCampaign?campaignId=${campaignId}`, {
      query: where('manufacturerName', 'Grünhag'),
      body: {},
    })

  expect((await choose(2)).status).toBe(200)
  const query = { ...where('campaignId', 2), expands: 'Asset' }
  const chosen: { asset: { name: string } }[] = (await call('GET', 'maintenance/campaignassets', { query })).data
  expect(chosen.map(({ asset }) => asset.name)).toEqual(Array(5).fill('Park Mower'))
  expect((await call('GET', 'maintenance/campaigns/2')).data.operationJson).toContain('Grünhag')
  expect((await choose(3)).status).toBe(400)
})
