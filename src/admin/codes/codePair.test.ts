/*
 * Checks which stored codes are locked, and that a pair can be stored again after a failure. The
 * first test runs the rules of the kinds on plain records. The second puts spies in place of the
 * two writing calls of ApiService and sends one pair through storePair three times, so that the
 * ids left in it by one call decide what the next one does.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { codeKindNamed } from './codeKinds'
import { storePair } from './codePair'

const system = (group: string) => ({ systemCodeGroup: { code: group } })

it.each([
  ['SystemCode', { code: ' 013 ' }, true],
  ['SystemCode', { code: 'AB1' }, false],
  // Without a code, a complaint could never be filled in.
  ['Complaint', { code: '' }, false],
  ['FailureCode', { code: '1e2' }, false],
  ['AssemblyCode', { code: '010', systemCode: system('U') }, false],
  ['AssemblyCode', { code: 'A10', systemCode: system('S') }, true],
  ['ComponentCode', { assemblyCode: { systemCode: system('S') } }, true],
  ['ComponentCode', { assemblyCode: null }, false],
  ['Priority', { priorityName: 'High' }, true],
])('a stored %s of %o is locked: %s', (name, code, isLocked) => {
  expect(codeKindNamed(name).isLocked(code)).toBe(isLocked)
})

it('goes on where a save has failed, and stores neither record twice', async () => {
  setActivePinia(createPinia())
  // The answers are used up in the order of the calls: the code gets 7, its configuration is
  // refused, and on the second try the configuration gets 9.
  const create = vi
    .spyOn(ApiService, 'createItem')
    .mockResolvedValueOnce(answer({ complaintId: 7 }))
    .mockRejectedValueOnce(new Error('Out of order'))
    .mockResolvedValueOnce(answer({ complaintConfigId: 9 }))
  // One answer serves both resources, so it holds both ids: storePair reads the key back from an
  // update too, and would otherwise lose it.
  const update = vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer({ complaintId: 7, complaintConfigId: 9 }))
  const kind = codeKindNamed('Complaint')
  const pair = { code: { complaintId: 0, code: 'X2' }, config: { complaintConfigId: 0, complaintId: 0 } }

  await expect(storePair(kind, pair, false)).rejects.toThrow('Out of order')
  await storePair(kind, pair, false)
  expect(pair).toEqual({ code: { complaintId: 7, code: 'X2' }, config: { complaintConfigId: 9, complaintId: 7 } })
  expect(create.mock.calls.map(([, resource]) => resource)).toEqual([
    'complaints',
    'complaintconfigs',
    'complaintconfigs',
  ])

  // Forgets the update of the code in the second try, but keeps the answer. Locked, the pair must
  // send its configuration alone.
  update.mockClear()
  await storePair(kind, pair, true)
  expect(update.mock.calls.map(([, resource]) => resource)).toEqual(['complaintconfigs'])
})
