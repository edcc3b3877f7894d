import type { CardParameters } from './types'

type Names = Required<{ [Name in keyof CardParameters]: true }>

const names: Names = {
  contentId: true,
  templateId: true,
  dataItem: true,
  relatedItem: true,
  relationshipEntityId: true,
  relationshipEntityIdName: true,
  readonlyForeignKey: true,
  inherits: true,
  readonly: true,
  customSave: true,
  operation: true,
  filters: true,
  query: true,
  queryId: true,
  ignoreSelectedQueryIdOnMount: true,
  openAdvancedFilter: true,
  schema: true,
  displayData: true,
  detailsCard: true,
  entity: true,
  entityId: true,
  item: true,
  value: true,
  relationship: true,
}

/**
 * The members that screens know. Parameters come from addresses, which anyone can write, and go to components as
 * properties: one named "innerHTML" would run as markup.
 */
export const knownParameters = (parameters?: object | null): CardParameters =>
  Object.fromEntries(Object.entries(parameters ?? {}).filter(([name]) => Object.hasOwn(names, name)))

/** The key of the record that the card is about. An address may hold anything in its place. */
export function contentIdOf(parameters?: CardParameters | null) {
  const contentId: unknown = parameters?.contentId
  return typeof contentId === 'number' && Number.isSafeInteger(contentId) && contentId > 0 ? contentId : undefined
}
