import { columnName } from '../../core/api/queryBuilder'
import { valueText } from '../../core/filters'
import type { Schema } from '../../core/schema'
import type { GridColumn } from '../../widgets/grid/gridColumn'

/** What lists show of a record, in the order and the formats of its schema. */
export const tableColumns = ({ properties }: Schema): GridColumn[] =>
  Object.entries(properties)
    .filter(([, { listVisible }]) => listVisible)
    .map(([path, property]) => {
      const isFigure = property.type === 'number'
      return {
        field: columnName(path),
        title: property.title ?? path,
        // Money has the longest figures, above all where it is added up.
        width: property.width ?? (isFigure && !property.format?.startsWith('c') ? 110 : 150),
        isFigure,
        text: (value) => valueText(value, property),
      }
    })
