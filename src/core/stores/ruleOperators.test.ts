/*
 * Runs the rule operator store on fake timers against a spied API, to check when it asks again and
 * when it rests. A failed read is repeated after a minute, and the mappings are asked for once the
 * operators have arrived. A token is set before each test, because a retry asks nothing when
 * nobody is signed in.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useAuth } from './auth'
import { useRuleOperators } from './ruleOperators'

const operators = [
  { ruleOperatorId: 2, name: 'Maximum' },
  { ruleOperatorId: 1, name: 'Required' },
]
const list = (resource: string) =>
  answer(resource === 'ruleoperators' ? operators : [{ ruleOperatorId: 1, dataTypeId: 3 }])

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  useAuth().token = 'token'
})
afterEach(() => void vi.useRealTimers())

it('tries again every minute until both lists are there, then rests', async () => {
  const request = vi
    .spyOn(ApiService, 'fetchItemList')
    .mockRejectedValueOnce(new Error('away'))
    .mockRejectedValueOnce(new Error('away'))
    .mockImplementation(async (_, resource) => list(resource))
  await useRuleOperators().fetchRuleOperators()
  // The first call fails at 0 s and the retry at 60 s, so after 119 s there are two requests, and
  // the next is a second away.
  await vi.advanceTimersByTimeAsync(119_000)
  expect(request).toHaveBeenCalledTimes(2)

  // At 120 s the operators arrive, and that success asks for the mappings at once: requests three
  // and four.
  await vi.advanceTimersByTimeAsync(1_000)
  expect(useRuleOperators().ruleOperatorByName('Required')?.ruleOperatorId).toBe(1)
  expect(useRuleOperators().ruleOperatorById(9)).toBeNull()
  // The one mapping ties data type 3 to operator 1, so “Maximum” is left out.
  expect(useRuleOperators().ruleOperatorsForDataTypeId(3)).toEqual([operators[1]])
  expect(useRuleOperators().ruleOperatorsForDataTypeId(4)).toEqual([])

  await vi.advanceTimersByTimeAsync(600_000)
  expect(request).toHaveBeenCalledTimes(4)
})

it.each([
  ['signing out stops it', () => useRuleOperators().stopRetrying()],
  ['nobody is signed in any more', () => void (useAuth().token = null)],
])('asks no more once %s', async (_, leave) => {
  const request = vi.spyOn(ApiService, 'fetchItemList').mockRejectedValue(new Error('away'))
  await useRuleOperators().fetchRuleOperators()
  leave()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(request).toHaveBeenCalledTimes(1)
})
