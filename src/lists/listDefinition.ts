import { fieldPath } from '../core/api/queryBuilder'
import type { Schema } from '../core/schema'
import type { CardParameters, DataRecord } from '../core/types'
import { rowValue } from '../core/values'
import type { MobileListDefinition, RowLine, ViewDefinition } from '../core/views'

/** What a list offers unless its definition denies it; there, an empty value is a denial too. */
export const isOffered = (mobile: MobileListDefinition | undefined, name: 'canAdd' | 'canFilter') =>
  !mobile || !(name in mobile) || Boolean(mobile[name])

/** The texts among what a row shows: those that a search looks at. */
export const searchedFields = (lines: RowLine[], schema: Schema) =>
  lines
    .flatMap(({ fields }) => fields.map(({ property }) => fieldPath(property ?? '', schema)))
    .filter((path) => schema.properties[path]?.type === 'string')

/** What opens the row's record. */
export function getDetailsCardParameters(row: DataRecord, view: ViewDefinition, schema: Schema): CardParameters {
  const { key } = view.details ?? {}
  if (key) return { templateId: null, contentId: rowValue(row, key) }
  const contentId = rowValue(row, schema.entityId ?? '')
  return { templateId: contentId ? null : row.templateId, contentId }
}
