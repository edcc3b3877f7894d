import { columnName } from '../../core/api/queryBuilder'
import { valueText } from '../../core/formats'
import type { Schema, SchemaProperty } from '../../core/schema'
import type { GridColumn } from '../../widgets/grid/gridColumn'

/** In pixels, so that usual values are not cut off. Definitions leave too little for dates with a time. */
function widthOf({ type, format, width }: SchemaProperty) {
  if (type === 'date' && format !== 'd') return Math.max(width ?? 0, 185)
  if (width) return width
  // Money has the longest figures, above all where it is added up.
  if (type === 'number') return format?.startsWith('c') ? 150 : 110
  return type === 'string' ? 185 : 150
}

/** What lists show of a record, in the order and the formats of its schema. */
export const tableColumns = ({ properties }: Schema): GridColumn[] =>
  Object.entries(properties)
    .filter(([, { listVisible }]) => listVisible)
    .map(([path, property]) => ({
      field: columnName(path),
      title: property.title ?? path,
      width: widthOf(property),
      isFigure: property.type === 'number',
      text: (value) => valueText(value, property),
    }))
