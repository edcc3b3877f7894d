import type { Component } from 'vue'
import type { QueryOperation } from '../../core/types'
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

/** With all that the editors change, whatever the given one lacks. */
export const completeOperation = (operation: QueryOperation) => ({
  ...operation,
  filter: operation.filter?.filters ? operation.filter : { logic: 'and', filters: [] },
  orderBy: operation.orderBy ?? [],
  groupBy: operation.groupBy ?? [],
  aggregates: operation.aggregates ?? [],
})
