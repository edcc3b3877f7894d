import { capitalize } from '../../core/text'
import type { CardParameters, DataRecord } from '../../core/types'
import { deepCopy } from '../../core/values'

/** Fields that say something of the parent alone. */
const neverCopied = ['editMetadata', 'disposition', 'dispositionId', 'customFieldContent', 'template', 'templateId']

const withoutId = (name: string) => name.replace(/Id$/, '')

/** Where "parentAssetId" holds the key of the parent, "assetId" is that of another one. */
const isOfAnother = (name: string, foreignKey = '') => foreignKey !== name && foreignKey.endsWith(capitalize(name))

/** The record's own field for its parent's key. A path such as "workRequest.workOrderId" leads to another record's. */
export function ownForeignKey({
  relationshipEntityId,
  relationshipEntityIdName: name,
}: Pick<CardParameters, 'relationshipEntityId' | 'relationshipEntityIdName'>) {
  return relationshipEntityId && !name?.includes('.') ? name : undefined
}

/**
 * Fills a record that is opened from its parent. A blank takes over what it has in common with the parent; a stored
 * record keeps its own values, and only shows the parent that it already belongs to.
 */
export function fillFromParent(record: DataRecord, primaryKey: string, parameters: CardParameters) {
  const { relatedItem, relationshipEntityId } = parameters
  const isStored = !!record[primaryKey]
  const foreignKey = ownForeignKey(parameters)

  if (relatedItem && !isStored) {
    for (const name of Object.keys(relatedItem)) {
      if (name === primaryKey || neverCopied.includes(name) || !Object.hasOwn(record, name)) continue
      if (isOfAnother(name, foreignKey)) continue
      record[name] = deepCopy(relatedItem[name])
      const nested = withoutId(name)
      if (nested !== name && relatedItem[nested]) record[nested] = deepCopy(relatedItem[nested])
    }
  }

  // Records of the parent's own kind name it by a field of another name; this one is their own key.
  if (!foreignKey || foreignKey === primaryKey) return
  if (!isStored) record[foreignKey] = relationshipEntityId
  if (relatedItem && record[foreignKey] === relationshipEntityId) record[withoutId(foreignKey)] = deepCopy(relatedItem)
}
