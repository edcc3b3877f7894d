/*
 * Checks which files are refused before an import, and under what name and with how many lines an
 * accepted one is stored.
 */
import { expect, it, vi } from 'vitest'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import { refusalOf, storeFile } from './importFile'

// 6 * 1024 * 1024 is 6,291,456, so a file of exactly 6 MB is already refused.
it.each([
  ['fuel.csv', 6_291_455, undefined],
  ['fuel.csv', 6_291_456, 'File size can not exceed 6MB!'],
  ['FUEL.CSV', 10, undefined],
  ['fuel.csv.txt', 10, 'File type must be CSV.'],
])('answers for %s of %i bytes: %s', (name, size, refusal) => {
  expect(refusalOf({ name, size })).toBe(refusal)
})

it('puts the time before the last point of the name, and counts the lines that hold anything', async () => {
  // Only the clock is faked; reading the file still needs real timers.
  vi.useFakeTimers({ now: 1_700_000_000_000, toFake: ['Date'] })
  const send = vi.spyOn(ApiService, 'createDocument').mockImplementation(async (document) => answer(document))
  const stored = await storeFile(new File(['Card,Day\n1,2\n\n3,4\n'], 'a.b.CSV'))
  vi.useRealTimers()
  // The text splits into five pieces, two of them empty.
  expect(stored).toEqual({ name: 'a.b-1700000000000.csv', path: 'VantrelDocument', lines: 3 })
  expect(send.mock.lastCall?.[0]).toMatchObject({ file: expect.stringMatching(/^data:.*;base64,/) })
})
