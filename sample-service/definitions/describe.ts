import type { Query, Row } from '../query.ts'
import { dataTypeOf } from './dataTypes.ts'
import { type Field, kebab, type Kind, spaced, upperFirst } from './kind.ts'

/** The name inside a record of what one of its foreign keys leads to. */
const relationName = (foreignKey: string) => foreignKey.slice(0, -2)

/** Where a look-up finds its records, and how it shows them. */
const lookUpResource = (target: Kind) => {
  const fields = target.shownBy.flatMap((field, index) => (index ? [{ text: ' ' }, { field }] : [{ field }]))
  const isActive = { field: 'disposition.status.name', operator: 'eq', value: 'Active' }
  const hasActive = Object.values(target.dispositions).includes('Active')
  return {
    service: target.area,
    resource: target.resource.toLowerCase(),
    value: target.key,
    text: target.shownBy[0],
    labels: { selected: { fields }, rows: [{ columns: fields }] },
    operation: {
      filter: { logic: 'and', filters: hasActive ? [isActive] : [] },
      orderBy: target.shownBy.map((field) => ({ field, dir: 'asc' })),
    },
  }
}

const listColumn = (title: string, listVisible: boolean) => ({
  title,
  type: 'string',
  detailVisible: false,
  listVisible,
})

/** A field in forms and, for a look-up, what lists show in place of its id. */
const propertiesOf = (name: string, field: Field, kinds: Kind[]): [string, Row][] => {
  const { title, input, type, format, required = false, readonly = false, column = false } = field
  const own = { title, inputType: input, type, format, required, readonly, detailVisible: true }
  const target = kinds.find((kind) => kind.name === field.to)
  if (!target) return [[name, { ...own, listVisible: column }]]

  const resource = input === 'InputDropDown' ? lookUpResource(target) : undefined
  const columns = target.shownBy.map((shown, index): [string, Row] => {
    const heading = index ? `${title} ${spaced(upperFirst(shown.split('.')[0]))}` : title
    return [`${relationName(name)}.${shown}`, listColumn(heading, column)]
  })
  return [[name, { ...own, resource, listVisible: false }], ...columns]
}

export const schemaOf = (kind: Kind, kinds: Kind[]) => ({
  name: kebab(kind.name),
  title: kind.title,
  entity: kind.name,
  entityName: `Vantrel.${kind.name}`,
  entityId: kind.key,
  service: kind.area,
  resource: kind.resource.toLowerCase(),
  required: Object.keys(kind.fields).filter((name) => kind.fields[name].required),
  properties: Object.fromEntries([
    ...Object.entries(kind.fields).flatMap(([name, field]) => propertiesOf(name, field, kinds)),
    ...Object.entries(kind.columns).map(([path, title]) => [path, listColumn(title, true)]),
  ]),
})

export const editMetadataOf = (kind: Kind) =>
  Object.entries(kind.fields).map(([name, field]) => ({
    fieldName: upperFirst(name),
    visible: true,
    readonly: field.readonly ?? false,
    required: field.required ?? false,
    custom: false,
    fieldType: { dataTypeId: dataTypeOf(field).dataTypeId, dataType: dataTypeOf(field) },
    validationRules: [],
  }))

/** The relations that a list or form needs to show its fields, as dotted names. */
export const expandsFor = (kind: Kind, kinds: Kind[]): Query['expands'] => {
  const paths = Object.keys(schemaOf(kind, kinds).properties).filter((path) => path.includes('.'))
  const relations = paths.map((path) => path.split('.').slice(0, -1).map(upperFirst).join('.'))
  return [...new Set(relations)].map((name) => ({ name }))
}
