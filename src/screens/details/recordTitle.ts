import type { DataRecord, Entity } from '../../core/types'
import { getObjectProperty } from '../../core/values'
import type { ViewDefinition } from '../../core/views'

/** The kind of record, and what tells this one from others: "Work Order: 1042 Forklift". */
export function recordTitle(view: ViewDefinition, entity: Entity, item: DataRecord) {
  const title = view.title || entity.friendlyName
  const paths: string[] | undefined = view.displayValue ?? (entity.displayValue && JSON.parse(entity.displayValue))
  return paths ? `${title}: ${paths.map((path) => getObjectProperty(item, path) ?? '').join(' ')}` : title
}
