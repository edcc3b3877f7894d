// @vitest-environment node
import { expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

// The last complaint config listed belongs to 'Radio is out of order', the one filled in as
// inactive, so its dispositionId serves as the inactive state here. Only the list of codes leaves
// out what is not in use: asking for 'Worn' by its key still has to answer, for the sake of older
// records.
it('offers a code until it is inactive, and still answers it to the records that have it', async () => {
  const call = callerOf(createService(), 'alice.novak')
  const names = async () =>
    (await call('GET', 'maintenance/failurecodes')).data.map(({ name }: { name: string }) => name)
  expect(await names()).toContain('Worn')

  const { data: configs } = await call('GET', 'maintenance/failurecodeconfigs', { query: { expands: 'FailureCode' } })
  const { data: unused } = await call('GET', 'maintenance/complaintconfigs')
  const worn = configs.find((config: { failureCode: { name: string } }) => config.failureCode.name === 'Worn')
  const inactive = unused.at(-1).dispositionId
  const { failureCodeConfigId, failureCodeId } = worn
  await call('PUT', `maintenance/failurecodeconfigs/${failureCodeConfigId}/update`, {
    body: { ...worn, dispositionId: inactive },
  })
  expect(await names()).not.toContain('Worn')
  expect((await call('GET', `maintenance/failurecodes/${failureCodeId}`)).data).toMatchObject({ name: 'Worn' })
})
