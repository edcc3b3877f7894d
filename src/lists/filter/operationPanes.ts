import type { Component } from 'vue'
import { QueryBuilder } from '../../core/api/queryBuilder'
import type { QueryOperation } from '../../core/types'
import { deepCopy } from '../../core/values'
import OperationAggregate from './OperationAggregate.vue'
import OperationFilter from './OperationFilter.vue'
import OperationGroup from './OperationGroup.vue'
import OperationSort from './OperationSort.vue'

interface OperationPane {
  title: 'Filters' | 'Sorting' | 'Grouping' | 'Aggregates'
  member: 'filter' | 'orderBy' | 'groupBy' | 'aggregates'
  editor: Component
}

/** What can be edited of a query, in the order in which it shows. */
export const operationPanes: OperationPane[] = [
  { title: 'Filters', member: 'filter', editor: OperationFilter },
  { title: 'Sorting', member: 'orderBy', editor: OperationSort },
  { title: 'Grouping', member: 'groupBy', editor: OperationGroup },
  { title: 'Aggregates', member: 'aggregates', editor: OperationAggregate },
]

/** What each editor tells its host. */
export interface PaneEditor {
  valid: boolean
}

/** A copy in the form that the editors work on, with all that they change, whatever the given one lacks. */
export function openOperation(operation: QueryOperation) {
  const { filter, orderBy, groupBy, aggregates, ...others } = deepCopy(operation)
  const opened = {
    ...others,
    filter: filter?.filters ? filter : { logic: 'and', filters: [] },
    orderBy: orderBy ?? [],
    groupBy: groupBy ?? [],
    aggregates: aggregates ?? [],
  }
  QueryBuilder.collapseFilters(opened)
  return opened
}
