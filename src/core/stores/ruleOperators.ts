/*
 * Holds the rule operators and the mappings that tell which data types they suit, and answers
 * lookups from the two lists. Fetching the operators also sets off the fetch of the mappings. Both
 * reads go through `untilItWorks`, which logs a failure and sets a timer for the next try, so
 * callers see empty lists rather than an error. Signing out clears the waiting timers.
 */
import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { ApiService } from '../api/ApiService'
import type { ValidationRule } from '../schema'
import type { DataType } from '../types'
import { useAuth } from './auth'

export interface RuleOperator {
  ruleOperatorId: number
  name: string
}

/** Says that the operator can be used on fields of the data type. */
interface RuleOperatorMapping {
  ruleOperatorId: number
  dataTypeId: number
  dataType?: DataType
}

export const useRuleOperators = defineStore('ruleOperators', () => {
  const ruleOperators = shallowRef<RuleOperator[]>([])
  const dataTypeRuleOperatorMappings = shallowRef<RuleOperatorMapping[]>([])

  const ruleOperatorByName = (name: string) => ruleOperators.value.find((operator) => operator.name === name) ?? null
  const ruleOperatorById = (id: number) =>
    ruleOperators.value.find(({ ruleOperatorId }) => ruleOperatorId === id) ?? null
  /** The list may still be on its way, or lack this one. Many rules bring their operator along. */
  const operatorOf = ({ ruleOperatorId, ruleOperator }: ValidationRule) =>
    ruleOperatorById(ruleOperatorId) ?? ruleOperator
  const ruleOperatorsForDataTypeId = (id: number) => {
    const mappings = dataTypeRuleOperatorMappings.value.filter(({ dataTypeId }) => dataTypeId === id)
    // The ids only serve as a filter, so the result keeps the order of `ruleOperators`, and an
    // operator that is mapped twice still comes once.
    const ids = new Set(mappings.map(({ ruleOperatorId }) => ruleOperatorId))
    return ruleOperators.value.filter(({ ruleOperatorId }) => ids.has(ruleOperatorId))
  }

  const { fetch: fetchRuleOperators, stop: stopOperators } = untilItWorks(async () => {
    const { data } = await ApiService.fetchItemList<RuleOperator[]>('entities', 'ruleoperators', {
      orderBy: [{ field: 'Name', dir: 'ASC' }],
    })
    ruleOperators.value = data
    // Not awaited: whoever waits for the operators is not held up by the mappings. These catch and
    // repeat their own failures, so one of them doesn't make the operators load again.
    void fetchMappings()
  })

  const { fetch: fetchMappings, stop: stopMappings } = untilItWorks(async () => {
    const { data } = await ApiService.fetchItemList<RuleOperatorMapping[]>('entities', 'datatyperuleoperatormappings', {
      expands: [{ name: 'DataType' }],
      orderBy: [{ field: 'datatypeId', dir: 'ASC' }],
    })
    dataTypeRuleOperatorMappings.value = data
  })

  function stopRetrying() {
    stopOperators()
    stopMappings()
  }
  useAuth().atSignOut(stopRetrying)

  return {
    ruleOperators,
    dataTypeRuleOperatorMappings,
    ruleOperatorByName,
    ruleOperatorById,
    operatorOf,
    ruleOperatorsForDataTypeId,
    fetchRuleOperators,
    fetchMappings,
    stopRetrying,
  }
})

/** A fetch that never fails: it tries again every minute for as long as somebody is signed in. */
function untilItWorks(read: () => Promise<void>) {
  // Each call of `untilItWorks` has its own timer, so the two lists are retried and stopped
  // independently.
  let retry: ReturnType<typeof setTimeout> | undefined

  async function fetch() {
    // A call from outside takes the place of a waiting retry. Otherwise the old timer would fire
    // as well and start a second chain of tries.
    clearTimeout(retry)
    try {
      await read()
    } catch (failure) {
      console.error(failure)
      retry = setTimeout(() => {
        // Asked when the timer fires, not when it is set, since the person may leave during that
        // minute. The chain then ends, because no new timer is set.
        if (useAuth().isAuthenticated) void fetch()
      }, 60_000)
    }
  }

  return { fetch, stop: () => clearTimeout(retry) }
}
