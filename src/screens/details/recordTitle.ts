import type { DataRecord, Entity } from '../../core/types'
import { getObjectProperty } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import { displayPaths } from '../rows/displayPaths'

const AFTER_KIND = ': '

/** The kind of record, and what tells this one from others: "Work Order: 1042 Forklift". */
export function recordTitle(view: ViewDefinition, entity: Entity, item: DataRecord) {
  const title = view.title || entity.friendlyName
  const paths = view.displayValue ?? displayPaths(entity)
  const values = paths.map((path) => getObjectProperty(item, path) ?? '')
  // A new record has nothing of the kind yet.
  return values.some((value) => value !== '') ? `${title}${AFTER_KIND}${values.join(' ')}` : title
}

/** A title in its parts, for where there may be room for only one. Not every title names a record. */
export function titleParts(title: string) {
  const end = title.indexOf(AFTER_KIND)
  return end < 0 ? { name: title } : { kind: title.slice(0, end), name: title.slice(end + AFTER_KIND.length) }
}
