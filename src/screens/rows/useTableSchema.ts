import { computed, onScopeDispose, type Ref, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { schemaField } from '../../core/api/queryBuilder'
import { askUntil } from '../../core/api/whoAsks'
import { inTime } from '../../core/inTime'
import { messages } from '../../core/messages'
import type { ListedCustomField, Schema, SchemaProperty } from '../../core/schema'
import { resolveInputType, resolveTypeAndFormat } from '../../core/schemaFields'
import { camelCase, customFieldColumn } from '../../core/text'
import type { Entity } from '../../core/types'
import { useGone } from '../../core/useGone'

interface Meter {
  meterName: string
}

/** A field that one of the entity's templates hides: one of the entity's own, or a custom one. */
interface HiddenField {
  entityProperty?: { entityPropertyName: string } | null
  customField?: { customFieldName: string } | null
}

const visible = { listVisible: true, detailVisible: true }

const customFieldColumns = (fields: ListedCustomField[]) =>
  fields.map((customField): [string, SchemaProperty] => {
    const { customFieldName: title, fieldType } = customField
    const { type, format } = resolveTypeAndFormat(fieldType.dataType)
    const shown = {
      type: type ?? undefined,
      format: format ?? undefined,
      inputType: resolveInputType(fieldType.dataType),
    }
    return [customFieldColumn(title), { customField, title, ...shown, width: 150, ...visible }]
  })

const meterColumns = (meters: Meter[]) =>
  meters.flatMap(({ meterName }): [string, SchemaProperty][] => {
    const column = customFieldColumn(meterName)
    const title = `Current ${meterName} Reading`
    return [
      [`${column}_Reading`, { title, type: 'number', width: 175, ...visible }],
      [`${column}_Last_Updated`, { title: `${title} Time`, type: 'date', format: 'g', width: 175, ...visible }],
    ]
  })

const hiddenName = ({ entityProperty, customField }: HiddenField) =>
  entityProperty ? camelCase(entityProperty.entityPropertyName) : customFieldColumn(customField?.customFieldName)

function withColumns(
  schema: Schema,
  customFields: ListedCustomField[],
  meters: Meter[],
  hiddenFields: HiddenField[],
): Schema {
  const columns = [...customFieldColumns(customFields), ...meterColumns(meters)]
  const properties = { ...schema.properties, ...Object.fromEntries(columns) }
  for (const name of hiddenFields.map(hiddenName)) {
    if (Object.hasOwn(properties, name)) properties[name] = { ...properties[name], listVisible: false }
  }
  return { ...schema, properties }
}

/** The columns as they were read last: whoever comes back to a list doesn't wait for them again. */
const knownColumns = new WeakMap<Entity, [ListedCustomField[], Meter[], HiddenField[]]>()
/** How long it takes most lists to get their rows, in milliseconds. */
const ROWS_FIRST = 500
/** On a quick line columns come within so many milliseconds. It is worth the wait, as they draw the whole list anew. */
const DRAWN_ONCE = 100

/**
 * The schema as lists need it: with a column for each custom field of the entity, and two for each meter where the
 * records have meters. What can't be read costs its columns, not the list.
 */
export function useTableSchema(schema: Ref<Schema | undefined>) {
  const customFields = shallowRef<ListedCustomField[]>([])
  const meters = shallowRef<Meter[]>([])
  const hiddenFields = shallowRef<HiddenField[]>([])

  const tableSchema = computed(
    () => schema.value && withColumns(schema.value, customFields.value, meters.value, hiddenFields.value),
  )

  const gone = useGone()
  async function read<Row>(into: Ref<Row[]>, ...request: Parameters<typeof ApiService.fetchItemList>) {
    try {
      const { data } = await inTime(askUntil(gone, () => ApiService.fetchItemList<Row[]>(...request)))
      // Other columns than before draw the whole list anew.
      if (JSON.stringify(data) !== JSON.stringify(into.value)) into.value = data
      return true
    } catch (failure) {
      messages.showErrorMessage(failure)
    }
  }

  const fetchHiddenFields = ({ entityId }: Entity) =>
    read(hiddenFields, 'entities', 'hiddenfields', {
      filter: allOf(equals('template.entityId', entityId)),
      expands: [{ name: 'Template' }, { name: 'CustomField' }, { name: 'EntityProperty' }],
    })

  const fetchCustomFields = ({ entityId }: Entity) =>
    read(customFields, 'entities', 'customfields', {
      filter: allOf(equals('entityId', entityId)),
      expands: [{ name: 'FieldType.DataType' }],
    })

  async function readColumns(entity: Entity | null) {
    // Figures have a kind of their own, and name the one that they are about.
    const { entity: kind, entityName = `Vantrel.${kind}` } = schema.value ?? {}
    const hasMeters = ['Vantrel.Asset', 'Vantrel.Inspection'].includes(entityName)
    const hidden = entity?.isTemplated && fetchHiddenFields(entity)
    const columns = Promise.all([!entity || fetchCustomFields(entity), !hasMeters || read(meters, 'assets', 'meters')])
    void Promise.all([columns, hidden]).then(([areRead]) => {
      if (!entity || !areRead.every(Boolean)) return
      knownColumns.set(entity, [customFields.value, meters.value, hiddenFields.value])
    })
    return (await columns).every(Boolean)
  }

  let rereading: ReturnType<typeof setTimeout>
  onScopeDispose(() => clearTimeout(rereading), true)

  /** A field that the schema lacks, unless it is one of a related record. */
  const mayBeColumn = (field?: string | null) =>
    Boolean(field && !field.includes('.') && schema.value && !schemaField(field, schema.value))

  /**
   * Resolves once all columns are there, which queries may name, to whether none is missing. If none of the `fields` in
   * use can be one of them, they may follow; so may always which of them are hidden.
   */
  async function fetchColumns(entity: Entity | null, fields?: (string | null | undefined)[]) {
    const known = entity && knownColumns.get(entity)
    if (known) {
      ;[customFields.value, meters.value, hiddenFields.value] = known
      rereading = setTimeout(() => readColumns(entity), ROWS_FIRST)
      return true
    }
    const columns = readColumns(entity)
    const isLongEnough = new Promise<true>((resolve) => setTimeout(() => resolve(true), DRAWN_ONCE))
    return !fields || fields.some(mayBeColumn) ? columns : Promise.race([columns, isLongEnough])
  }

  return { tableSchema, fetchColumns }
}
