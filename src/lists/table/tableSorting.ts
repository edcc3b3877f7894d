import { columnName, fieldPath, QueryBuilder, schemaField } from '../../core/api/queryBuilder'
import type { Schema } from '../../core/schema'
import type { QueryOperation } from '../../core/types'
import type { ColumnSort } from '../../widgets/grid/gridColumn'

/** The order of a query, by the columns of its table. */
export const sortingOf = ({ orderBy = [] }: QueryOperation): ColumnSort[] =>
  orderBy.map(({ field, dir }) => ({ id: columnName(field), desc: dir?.toLowerCase() === 'desc' }))

/** The query in another order. Groups come first, and turn round when it is their column that was chosen. */
export function withSorting(operation: QueryOperation, sorting: ColumnSort[], schema: Schema): QueryOperation {
  const orderBy = sorting.map(({ id, desc }) => ({ field: fieldPath(id, schema), dir: desc ? 'desc' : 'asc' }))
  const groupBy = operation.groupBy?.map((group) => {
    const chosen = orderBy.find(({ field }) => field === schemaField(group.field, schema))
    return { ...group, dir: chosen?.dir ?? group.dir }
  })
  return QueryBuilder.formatOperationForApi({ ...operation, orderBy, groupBy }, schema)
}
