/*
 * Reads a blank template value, an entity's properties and a template's validation rules, each
 * with a request of its own. The two lists are filtered by the id passed in, and their related
 * records are expanded in the same request.
 */
import {
  readRuleValue,
  type TemplateValue,
  type ValidationRuleRecord,
  withDataType,
} from '../admin/entitySettings/templateSettingsService'
import { ApiService } from '../core/api/ApiService'
import { allOf, equals } from '../core/api/query'
import type { EntityProperty } from '../core/types'
import { deepCopy } from '../core/values'

/** Single parts of what a template says. The client's own settings read all of it at once. */
export async function fetchNewTemplateValue() {
  // The caller gets a copy to fill in, apart from the object in the answer.
  return deepCopy((await ApiService.fetchNewItem<TemplateValue>('entities', 'templatevalues')).data)
}

export async function fetchEntityProperties(entityId: number) {
  const { data } = await ApiService.fetchItemList<EntityProperty[]>('entities', 'entityproperties', {
    filter: allOf(equals('entityId', entityId)),
    expands: withDataType,
  })
  return data
}

export async function fetchValidationRules(templateId: number) {
  // The operator comes along with each rule, and every record passes through readRuleValue before
  // the caller sees it.
  const { data } = await ApiService.fetchItemList<ValidationRuleRecord[]>('entities', 'validationrules', {
    filter: allOf(equals('templateId', templateId)),
    expands: [{ name: 'RuleOperator' }],
  })
  return data.map(readRuleValue)
}
