import type { DataRecord, Entity } from '../../core/types'
import { getObjectProperty } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import { displayPaths } from '../rows/displayPaths'

/** The kind of record, and what tells this one from others: "Work Order: 1042 Forklift". */
export function recordTitle(view: ViewDefinition, entity: Entity, item: DataRecord) {
  const title = view.title || entity.friendlyName
  const paths = view.displayValue ?? displayPaths(entity)
  const values = paths.map((path) => getObjectProperty(item, path) ?? '')
  // A new record has nothing of the kind yet.
  return values.some((value) => value !== '') ? `${title}: ${values.join(' ')}` : title
}
