/*
 * Turns a kind into what screens read: a schema of form fields and list columns, the metadata for
 * editing, and the relations to fetch along. Within schemaOf, a look-up becomes several
 * properties: its id for the form and dotted paths for lists. The relations are read off the keys
 * of that schema, so a list path that is missing there brings no relation along. The edit metadata
 * depends on the demands passed in, not on the schema.
 */
import type { Row } from '../query.ts'
import type { Demands } from '../validation.ts'
import { dataTypeOf, ruleOperators } from './dataTypes.ts'
import { type Field, hasStatus, type Kind, ownFields, spaced, text, upperFirst } from './kind.ts'

/** The name inside a record of what one of its foreign keys leads to. */
const relationName = (foreignKey: string) => foreignKey.slice(0, -2)

/** The relations that must come along for these fields to show, as dotted names. */
const relationsOf = (paths: string[]) => {
  const nested = paths.filter((path) => path.includes('.'))
  // The last part is the field itself, so "workRequest.asset.primaryAssetIdentifier" gives
  // "WorkRequest.Asset". Several fields of one relation give the same name, which the set below
  // keeps once.
  const relations = nested.map((path) => path.split('.').slice(0, -1).map(upperFirst).join('.'))
  return [...new Set(relations)].map((name) => ({ name }))
}

/** Where a look-up finds its records, and how it shows them. */
const lookUpResource = (target: Kind, { within, opens }: Field) => {
  const offeredBy = target.offeredBy ?? target.shownBy
  // A space goes before each field but the first, to keep the values apart.
  const fields = offeredBy.flatMap((field, index) => (index ? [{ text: ' ' }, { field }] : [{ field }]))
  const hasActive = Object.values(target.dispositions).includes('Active')
  // Kinds without an "Active" status are offered whole. A `within` of "a.b" compares field "b" of
  // the offered records with "a.b" in the form.
  const filters = [
    ...(hasActive ? [hasStatus('Active')] : []),
    ...(within ? [{ field: within.split('.').at(-1), operator: 'eq', sourceValue: within }] : []),
  ]
  return {
    service: target.area,
    resource: target.resource.toLowerCase(),
    value: target.key,
    text: target.shownBy[0],
    labels: { selected: { fields }, rows: [{ columns: fields }] },
    showDetail: Boolean(opens),
    detailsCard: opens,
    operation: {
      filter: { logic: 'and', filters },
      orderBy: [target.orderedBy ?? offeredBy].flat().map((field) => ({ field, dir: 'asc' })),
      expands: relationsOf(offeredBy),
    },
  }
}

const listColumn = ({ title, type, format }: Field, listVisible: boolean) => ({
  title,
  type,
  format,
  detailVisible: false,
  listVisible,
})

/** A field in forms and, for a look-up, what lists show in place of its id. */
const propertiesOf = (kind: Kind, name: string, kinds: Kind[]): [string, Row][] => {
  const field = kind.fields[name]
  const { title, input, type, format, required = false, readonly = false, column = false, control } = field
  const isCustomField = name in kind.customFields
  // The control's settings come last, so they can replace what stands above them.
  const own = {
    title,
    inputType: input,
    type,
    format,
    required,
    readonly,
    isCustomField,
    detailVisible: true,
    ...control,
  }
  const target = kinds.find((kind) => kind.name === field.to)
  // Fields that lead nowhere, or to a kind that is not in the list, stay a single property.
  if (!target) return [[name, { ...own, listVisible: column }]]

  // Other controls that lead to a record, such as InputState, get no resource; spreading false
  // adds nothing.
  const source = input === 'InputDropDown' && { resource: lookUpResource(target, field) }
  const columns = target.shownBy.map((shown, index): [string, Row] => {
    // The first column keeps the field's title and later ones add their own name: a look-up "Part"
    // gives "Part" and "Part Description".
    const heading = index ? `${title} ${spaced(upperFirst(shown.split('.')[0]))}` : title
    return [`${relationName(name)}.${shown}`, listColumn(text(heading), column)]
  })
  // Filters choose a status through its id.
  const statusId = { title: 'Status', type: 'number', inputType: 'InputStatusOnly', detailVisible: false }
  const status: [string, Row][] = target.name === 'Disposition' ? [[`${relationName(name)}.statusId`, statusId]] : []
  return [[name, { ...own, ...source, listVisible: false }], ...columns, ...status]
}

/**
 * Columns of the kind come after its fields, so they win where both have the same path.
 */
export const schemaOf = (kind: Kind, kinds: Kind[]) => ({
  name: kind.schema,
  title: kind.title,
  entity: kind.name,
  entityName: `Vantrel.${kind.name}`,
  entityId: kind.key,
  service: kind.area,
  resource: kind.resource.toLowerCase(),
  required: Object.keys(kind.fields).filter((name) => kind.fields[name].required),
  properties: Object.fromEntries([
    ...Object.keys(kind.fields).flatMap((name) => propertiesOf(kind, name, kinds)),
    ...Object.entries(kind.columns).map(([path, column]) => [path, listColumn(column, true)]),
  ]),
})

/** A rule as edit metadata writes it. */
export const validationRule = ([name, value]: [string, unknown]) => {
  const ruleOperator = ruleOperators.find((one) => one.name === name)
  if (!ruleOperator) throw new Error(`There is no rule "${name}".`)
  // Lists are written as JSON text, other values as they are: NumericMinimum with 0 gives operator
  // 8 and the value 0.
  const ruleValue = Array.isArray(value) ? JSON.stringify(value) : value
  return { ruleOperatorId: ruleOperator.ruleOperatorId, ruleOperator, ruleValue }
}

export const editMetadataOf = (kind: Kind, demands: Map<string, Demands>) =>
  ownFields(kind).map(([name, field]) => {
    // A field without demands is visible, editable and optional. The field's own `required` and
    // `readonly` are not looked at here.
    const { isHidden = false, readonly = false, required = false, rules = [] } = demands.get(name) ?? {}
    return {
      fieldName: upperFirst(name),
      visible: !isHidden,
      readonly,
      required,
      custom: false,
      fieldType: { dataTypeId: dataTypeOf(field).dataTypeId, dataType: dataTypeOf(field) },
      validationRules: rules.map(validationRule),
    }
  })

/** The relations that a list or form needs to show its fields. */
export const expandsFor = (kind: Kind, kinds: Kind[]) => relationsOf(Object.keys(schemaOf(kind, kinds).properties))
