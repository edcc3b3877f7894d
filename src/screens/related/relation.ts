import { segment } from '../../core/api/ApiService'
import { equals, narrow, resolveOperation } from '../../core/api/query'
import { fieldPath } from '../../core/api/queryBuilder'
import { dataItemContains } from '../../core/api/recordFilter'
import type { Schema } from '../../core/schema'
import type { CardParameters, CurrentUser, DataRecord, QueryOperation } from '../../core/types'
import { deepCopy, destroyFieldFrom, getObjectProperty, rowValue } from '../../core/values'
import type { RelationshipDefinition } from '../../core/views'

/** The record that others belong to, and how they do. */
export interface Relation {
  /** The parent. */
  readonly item: DataRecord
  readonly relationship: RelationshipDefinition
  readonly parentKey?: number
  /** The field of a new record that gets the parent's key. Related records are found by it where no foreign key is named. */
  readonly parentKeyName?: string
}

export const ROWS_PER_PAGE = 50

/** The records that belong to the parent. */
export function relatedQuery(relation: Relation, schema: Schema, user: CurrentUser | null): QueryOperation {
  const { item, relationship, parentKey, parentKeyName } = relation
  const field = relationship.foreignKey ? fieldPath(relationship.foreignKey, schema) : parentKeyName
  const ofParent = field && parentKey ? [equals(field, parentKey)] : []
  const operation = resolveOperation(relationship.defaults.operation, item, null, user, schema)
  return { ...narrow(operation, ofParent), amount: ROWS_PER_PAGE }
}

/** "/assets/assets/@assetId/rollups" for the record on screen. */
export const relatedPath = (url: string, item: DataRecord) =>
  url
    .replace(/(?<=\/)@([^/?]+)/g, (_, field: string) => segment(getObjectProperty(item, field) ?? ''))
    .replace(/\/{2,}/g, '/')

type Details = Partial<Exclude<RelationshipDefinition['details'], string | undefined>>

/** How a related record opens. A text is the card's name. */
export const detailsOf = ({ details }: RelationshipDefinition): Details =>
  typeof details === 'string' ? { view: details } : (details ?? {})

/** What people may do in the list of that parent, as far as its definition goes. */
export function allowedIn(relationship: RelationshipDefinition, parent: DataRecord) {
  const { canAdd, showAddButton } = relationship
  const filter = typeof canAdd === 'boolean' ? undefined : canAdd?.operation?.filter
  return {
    showAdd: showAddButton ?? true,
    canAdd: canAdd !== false && (!filter || dataItemContains(parent, filter)),
    canUpdate: detailsOf(relationship).canUpdate !== false,
  }
}

/** The card that shows a related record. */
export const relatedCard = (relationship: RelationshipDefinition, schema: Schema) =>
  detailsOf(relationship).view || `${schema.name}-details`

/** As it travels in a card's address, without what is read anew for each record. */
function parentOf(item: DataRecord) {
  const parent = deepCopy(item)
  for (const name of ['editMetadata', 'customFieldContent']) destroyFieldFrom(parent, name)
  return parent
}

/** What every card of a related record is told. */
function relationParameters({ relationship, parentKey, parentKeyName }: Relation) {
  const { inherits } = relationship
  const { readonlyForeignKey = false } = detailsOf(relationship)
  return {
    relationshipEntityId: parentKeyName ? parentKey : undefined,
    relationshipEntityIdName: parentKeyName,
    inherits,
    readonlyForeignKey,
  }
}

export const newRecordParameters = (relation: Relation, templateId: number | null, readonly: boolean) => ({
  ...relationParameters(relation),
  relatedItem: parentOf(relation.item),
  templateId,
  contentId: null,
  readonly,
})

/** Enough to find the record again. */
export function keyParameters(record: DataRecord, relation: Relation, schema: Schema): CardParameters {
  const { contentId: field } = detailsOf(relation.relationship)
  const key = rowValue(record, schema.entityId ?? '')
  return {
    ...relationParameters(relation),
    templateId: key ? null : record.templateId,
    contentId: (field && rowValue(record, field)) || key,
    readonly: false,
  }
}

export const recordParameters = (record: DataRecord, relation: Relation, schema: Schema): CardParameters => ({
  ...keyParameters(record, relation, schema),
  dataItem: record,
  relatedItem: parentOf(relation.item),
})
