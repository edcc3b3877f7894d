import { conditionsOf } from '../../core/api/recordFilter'
import { constants } from '../../core/constants'
import { getObjectValueFromApi } from '../../core/fieldValues'
import type { ValidationRule } from '../../core/schema'
import { useRuleOperators } from '../../core/stores/ruleOperators'
import type { DataRecord, DataValue, QueryCondition, QueryOperation } from '../../core/types'
import { getObjectProperty } from '../../core/values'

/**
 * Whether the query has what it needs. Without a value, a condition on a field of the record would ask for far too
 * much. Only conditions of the first level count; a definition puts into a group what may stay empty.
 */
export function isOkayToFetch(operation?: QueryOperation, allowMissingValues = false) {
  const conditions = (operation?.filter?.filters ?? []).filter(
    (entry): entry is QueryCondition => !('filters' in entry),
  )
  return conditions
    .filter(({ operator }) => operator === 'eq' || operator === 'neq')
    .every((condition) => ('value' in condition ? Boolean(condition.value) : allowMissingValues))
}

/** What the record has in the fields that the query takes its values from. */
export function sourceValues(operation?: QueryOperation, record?: DataRecord | null): DataValue[] {
  const conditions = operation?.filter?.filters ? conditionsOf(operation.filter) : []
  return conditions.flatMap(({ sourceValue }) => (sourceValue ? [getObjectProperty(record, sourceValue) ?? null] : []))
}

/** The values that the field's rules take off the list. */
export function suppressedValues(rules?: ValidationRule[] | null): DataValue[] {
  const { operatorOf } = useRuleOperators()
  return (rules ?? [])
    .filter((rule) => operatorOf(rule)?.name === constants.RuleOperators.SUPPRESSED_VALUE)
    .flatMap(({ ruleValue }) => getObjectValueFromApi(ruleValue))
    .filter((value) => value !== null && value !== '')
}
