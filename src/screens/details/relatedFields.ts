import type { CardParameters, DataRecord } from '../../core/types'
import { jj } from '../../core/values'

/** These belong to the parent alone. */
const neverCopied = ['editMetadata', 'disposition', 'dispositionId', 'customFieldContent', 'template', 'templateId']

const withoutId = (name: string) => name.replace(/Id$/, '')

/**
 * Fills a record that is opened from its parent. A blank takes over what it has in common with the parent; a stored
 * record keeps its own values, and only shows the parent that it already belongs to.
 */
export function fillFromParent(record: DataRecord, primaryKey: string, parameters: CardParameters) {
  const { relatedItem, relationshipEntityId, relationshipEntityIdName: foreignKey } = parameters
  const isStored = !!record[primaryKey]

  if (relatedItem && !isStored) {
    for (const name of Object.keys(relatedItem)) {
      if (name === primaryKey || neverCopied.includes(name) || !Object.hasOwn(record, name)) continue
      record[name] = jj(relatedItem[name])
      const nested = withoutId(name)
      if (nested !== name && relatedItem[nested]) record[nested] = jj(relatedItem[nested])
    }
  }

  // Records of the parent's own kind name it by a field of another name; this one is their own key.
  if (!foreignKey || foreignKey === primaryKey) return
  if (!isStored) record[foreignKey] = relationshipEntityId
  if (relatedItem && record[foreignKey] === relationshipEntityId) record[withoutId(foreignKey)] = jj(relatedItem)
}
