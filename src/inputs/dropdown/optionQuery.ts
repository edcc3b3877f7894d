import { conditionsOf } from '../../core/api/recordFilter'
import { constants } from '../../core/constants'
import { getObjectValueFromApi } from '../../core/fieldValues'
import type { ValidationRule } from '../../core/schema'
import { useRuleOperators } from '../../core/stores/ruleOperators'
import type { DataRecord, DataValue, QueryCondition, QueryOperation } from '../../core/types'
import { getObjectProperty } from '../../core/values'

const firstLevel = (operation?: QueryOperation) =>
  (operation?.filter?.filters ?? []).filter((entry): entry is QueryCondition => !('filters' in entry))

/**
 * Whether the query has what it needs. Without a value, a condition on a field of the record would ask for far too
 * much. Only conditions of the first level count; a definition puts into a group what may stay empty.
 */
export function isOkayToFetch(operation?: QueryOperation, allowMissingValues = false) {
  return firstLevel(operation)
    .filter(({ operator }) => operator === 'eq' || operator === 'neq')
    .every((condition) => ('value' in condition ? Boolean(condition.value) : allowMissingValues))
}

/** The empty field of the record that the query waits for, as "assetId", also where it asks for "asset.partTypeId". */
export function missingSource(operation: QueryOperation, record: DataRecord = {}) {
  const source = firstLevel(operation).find(({ value, sourceValue }) => !value && sourceValue)?.sourceValue
  const [outer, inner] = source?.split('.') ?? []
  const field = inner ? `${outer}Id` : outer
  return record[field] ? undefined : field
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
