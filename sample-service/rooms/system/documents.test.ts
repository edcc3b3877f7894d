// @vitest-environment node
import { expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

// The test takes the number of the insurance card from the list of a place, so it doesn't depend
// on the order of seeding.
it('shows the file of a document to whoever has its address, for this document alone', async () => {
  const service = createService()
  const call = callerOf(service, 'dana.reyes')
  const kept: { documentId: number; name: string }[] = (await call('GET', 'documents/attachment/1?path=%2F')).data
  const card = kept.find(({ name }) => name === 'Insurance Card.pdf')
  expect((await call('GET', `documents/attachment/${card?.documentId}`)).data.file).toMatch(/^data:application\/pdf/)

  // The address is asked for in a call made for dana.reyes, but the file is then fetched with a
  // bare request: the address alone must open it.
  const { url } = (await call('GET', `documents/attachment/${card?.documentId}/file`)).data
  const file = await service(new Request(url))
  expect([file.headers.get('content-type'), (await file.text()).slice(0, 5)]).toEqual(['application/pdf', '%PDF-'])
  // One more character makes it another address, which must find nothing.
  expect((await service(new Request(`${url}x`))).status).toBe(404)
})
