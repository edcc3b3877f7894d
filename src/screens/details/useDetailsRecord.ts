import { computed, nextTick, ref, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { isGone } from '../../core/api/isRefusal'
import { askUntil } from '../../core/api/whoAsks'
import { reportEntry } from '../../core/browser/leaveField'
import { uuid4 } from '../../core/ids'
import { inTime } from '../../core/inTime'
import { messages } from '../../core/messages'
import { navigate } from '../../core/navigation'
import { canSave } from '../../core/permissions'
import type { EditMetadataEntry, Schema } from '../../core/schema'
import { useEntities } from '../../core/stores/entities'
import type { CardParameters, CustomFieldValue, DataRecord, Entity, EntityAction } from '../../core/types'
import { useEntityActions } from '../../core/useEntityActions'
import { useNewestRequest } from '../../core/useNewestRequest'
import { deepCopy } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import { addCustomFields, customFieldKey, customFieldMembers, isAdded, readCustomFields } from './customFields'
import { createOthersChanges } from '../saving/othersChanges'
import { readEditMetadata, readNewRecord, readStoredRecord, type RecordSource } from './readRecord'
import { fillFromParent } from '../related/relatedFields'
import { typedChanges } from '../saving/typedChanges'
import { useTemplateChildren } from '../related/useTemplateChildren'

interface Options {
  /** The screen's own copy. */
  view: ViewDefinition
  parameters: () => CardParameters
  viewSchema?: Schema
  /** Resolves with fields for a new record, once all that it needs first is there. */
  askFirst: () => Promise<DataRecord>
}

const shortName = (entityName: string) => entityName.replace(/^Vantrel\./, '')

export type DetailsRecord = ReturnType<typeof useDetailsRecord>

/** The record that a details screen shows: reads it, and keeps it up to date with what other screens change. */
export function useDetailsRecord({ view, parameters, viewSchema, askFirst }: Options) {
  const entities = useEntities()
  /** Marks what this screen announces. */
  const screenId = `ContentDetails-${uuid4()}`

  const status = ref<'loading' | 'ready' | 'failed' | 'gone'>('loading')
  const schema = shallowRef<Schema>()
  const entity = shallowRef<Entity>()
  const item = ref<DataRecord>()
  const editMetadata = shallowRef<EditMetadataEntry[]>()
  const customFields = ref<CustomFieldValue[]>([])
  const children = useTemplateChildren()
  /** The record as it was read, without what the person has typed since. */
  const original = shallowRef<DataRecord>({})
  /** The record as it was read, without what views have added to `original`. */
  let known: DataRecord = {}
  /** What was settled before the record was read. */
  const settled = shallowRef<DataRecord>()
  const beginRequest = useNewestRequest()

  const keyIn = (record?: DataRecord | null): number | undefined =>
    (entity.value && record?.[entity.value.primaryKey]) || undefined
  /** The key of the stored record that is shown; a new one has none. */
  const shownKey = computed(() => keyIn(item.value))
  const key = computed(
    () => shownKey.value ?? (parameters().contentId || keyIn(parameters().dataItem) || keyIn(settled.value)),
  )

  const isReadonly = computed(() => {
    if (Object.hasOwn(view, 'readonly')) return !!view.readonly
    return !entity.value || !canSave(entity.value, Boolean(key.value || parameters().dataItem))
  })

  /** What the record is read with, once the first load has found that out. */
  const source = computed<RecordSource | undefined>(
    () =>
      schema.value && entity.value && { view, schema: schema.value, entity: entity.value, readonly: isReadonly.value },
  )

  async function readSchema() {
    const given = viewSchema ?? view.schema
    const own = typeof given === 'object' ? deepCopy(given) : (await ApiService.fetchSchema(given ?? '')).data
    const { readonlyForeignKey, relationshipEntityIdName = '' } = parameters()
    const hasForeignKey = Object.hasOwn(own.properties, relationshipEntityIdName)
    if (readonlyForeignKey && hasForeignKey) own.properties[relationshipEntityIdName].readonly = true
    return own
  }

  /** Everything that belongs to the record is read before any of it shows: half a record could be saved. */
  async function complete({ editMetadata: ownMetadata, ...record }: DataRecord, from: RecordSource) {
    fillFromParent(record, from.entity.primaryKey, parameters())
    // From the first save on, the record's own values hold.
    if (!keyIn(record)) Object.assign(record, deepCopy(settled.value))
    const { templateId } = parameters()
    if (templateId) record.templateId ||= templateId

    const metadata: EditMetadataEntry[] =
      ownMetadata ?? editMetadata.value ?? (await readEditMetadata(from, keyIn(record)))
    const all = record.customFieldContent && (await readCustomFields(record.customFieldContent))
    const fields = all?.filter(isAdded(from.schema, metadata))
    if (fields) Object.assign(record, customFieldMembers(fields), { customFieldContent: fields })
    return { record, metadata, fields }
  }

  /** Shows the record. What the person has typed since it was like `before` stays. */
  function show({ record, metadata, fields }: Awaited<ReturnType<typeof complete>>, before?: DataRecord) {
    if (fields) customFields.value = fields
    else {
      // An answer without custom fields has not emptied them.
      for (const name of customFields.value.map(customFieldKey)) record[name] = item.value?.[name]
    }
    if (schema.value && !view.hideCustomFields) addCustomFields(schema.value, customFields.value)
    known = deepCopy(record)
    original.value = deepCopy(record)
    editMetadata.value = metadata
    item.value = before && item.value ? { ...record, ...typedChanges(item.value, before, record) } : record
  }

  /** Tells all screens. */
  function announce(action: 'fetch' | 'create' | 'update' | 'delete', itemId: number) {
    if (entity.value) entities.updateEntityActions({ action, entity: entity.value, itemId, source: screenId })
  }

  /** Nothing is read when the person may not create what the screen was opened for. */
  function refuse({ friendlyName }: Entity): never {
    const { templateId, dataItem } = parameters()
    if (templateId || !dataItem) navigate.back()
    throw new Error(templateId ? `Unauthorized: Cannot create ${friendlyName}.` : `Cannot create ${friendlyName}`)
  }

  async function readFirst(from: RecordSource) {
    if (key.value) return readStoredRecord(from, key.value)
    if (from.readonly) return refuse(from.entity)
    const record = await readNewRecord(from, parameters())
    if (from.entity.isTemplated) await takeTemplateChildren(record, from.entity)
    return record
  }

  async function takeTemplateChildren(record: DataRecord, entity: Entity) {
    try {
      await children.takeFrom(record, entity)
    } catch (failure) {
      // The record would be stored without what its template brings along.
      if (parameters().templateId) throw failure
      messages.showErrorMessage(failure)
    }
  }

  /** Resolves with nothing when the screen shows something else by then. */
  async function readAll(isCurrent: () => boolean) {
    const begun = source.value ? undefined : beginReading()
    schema.value ??= await readSchema()
    entity.value ??= await entities.requireEntity({ resource: schema.value.resource ?? '' })
    // What can't be opened leads back one page, which must not happen to a card opened since.
    if (!source.value || !isCurrent()) return
    const isBegun = begun?.readonly === source.value.readonly
    return complete(await (isBegun ? begun.reading : readFirst(source.value)), source.value)
  }

  /**
   * A stored record comes along with what describes it. Where that is not known yet, people are taken for those who may
   * change it: for others it is read once more.
   */
  function beginReading() {
    const { data } = view
    if (!key.value || !data) return undefined
    const kind = entities.entity({ resource: data.resource })
    const readonly = Boolean(view.readonly ?? (kind && !canSave(kind, true)))
    const reading = readStoredRecord({ view, entity: data, readonly }, key.value)
    // Whoever waits for it hears of a failure.
    reading.catch(() => {})
    return { readonly, reading }
  }

  /** Opens the record; again, too, after a failure. */
  async function load() {
    const isCurrent = beginRequest()
    status.value = 'loading'
    try {
      settled.value ??= await askFirst()
      const state = await inTime(askUntil(isCurrent.signal, () => readAll(isCurrent)))
      if (!state || !isCurrent()) return
      show(state)
      status.value = 'ready'
      announce('fetch', keyIn(state.record) ?? 0)
    } catch (failure) {
      if (!isCurrent()) return
      status.value = key.value && isGone(failure) ? 'gone' : 'failed'
      messages.showErrorMessage(failure)
    }
  }

  const others = createOthersChanges({
    schema: () => schema.value,
    known: () => known,
    typed: () => typedChanges(item.value ?? {}, original.value),
  })

  /** Reads the stored record without covering the screen. */
  async function readAnew(isShownUnchanged: boolean): Promise<void> {
    const { value: from } = source
    const { value: id } = shownKey
    if (!from || !id) return
    const isCurrent = beginRequest()
    const state = await complete(await readStoredRecord(from, id), from)
    if (!isCurrent()) return isShownUnchanged ? undefined : readAnew(false)
    // What the record doesn't hold yet would take the place of what others have written there, without a word.
    reportEntry()
    if (!others.notice(state.record) && !isShownUnchanged) return
    show(state, original.value)
    announce('fetch', id)
  }

  /** For when something of the record may have changed. */
  const reload = () => readAnew(true)

  /** What others have changed since the person has seen the record, to be said now. From then on that shows. */
  async function findNews() {
    const seen = known
    // What comes once nobody waits for it any more is not said, and must not count as that.
    await inTime(readAnew(false))
    return others.changesSince(seen)
  }

  let catchingUp: Promise<void> | undefined

  /** Before the record is stored. The screen stays as it is unless others have changed the record. */
  function catchUp() {
    catchingUp ??= others
      .takeOver(() => readAnew(false))
      // Views add to a newer record what they work out.
      .then(() => nextTick())
      .finally(() => (catchingUp = undefined))
    return catchingUp
  }

  /** Shows what the service has made of the record that was sent. */
  async function showSaved(answer: DataRecord, sent: DataRecord) {
    const isCurrent = beginRequest()
    if (!source.value) return
    const state = await complete(answer, source.value)
    if (isCurrent()) show(state, sent)
  }

  useEntityActions((action) => {
    if (!isOutdatedBy(action)) return
    reload().catch((failure) => console.error('Unable to read the record again', failure))
  })

  function isOutdatedBy({ action, entityId, entityName, itemId, source: announcer }: EntityAction) {
    if (!entity.value || !shownKey.value) return false
    if (entityId === entity.value.entityId && itemId === shownKey.value) {
      return action === 'update' && announcer !== screenId
    }
    // Every read is announced, too: two screens that refresh each other would never stop.
    const refreshes = view.refreshes ?? []
    return (
      action !== 'fetch' &&
      refreshes.includes(shortName(entityName)) &&
      !refreshes.includes(shortName(entity.value.entityName))
    )
  }

  return {
    status,
    schema,
    entity,
    item,
    editMetadata,
    customFields,
    children,
    original,
    shownKey,
    isReadonly,
    load,
    reload,
    findNews,
    hasTold: others.hasTold,
    catchUp,
    showSaved,
    announce,
  }
}
