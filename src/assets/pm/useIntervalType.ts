import { computed, inject, nextTick, onScopeDispose, reactive, ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { constants } from '../../core/constants'
import { detailsScreenKey, formHostKey } from '../../core/contexts'
import type { Schema } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { deepCopy } from '../../core/values'
import { changedByOthers, createOthersChanges } from '../../screens/saving/othersChanges'
import { typedChanges } from '../../screens/saving/typedChanges'
import { consequences, firstChoices, type IntervalType, recordField, storedType, TYPE_EDITED } from './intervalTypes'

const { Types, TypeLabels, TypePrimaryKeys, TypeSchemata } = constants.Maintenance.PM.Interval

interface EditedType {
  type: IntervalType
  schema: Schema
  /** The form changes it in place. */
  record: DataRecord
  /** The record as the person found it. */
  found: DataRecord
}

/** The schema without the fields that the form works out by itself. */
const enteredOnly = ({ properties, ...schema }: Schema): Schema => ({
  ...schema,
  properties: Object.fromEntries(Object.entries(properties).filter(([name]) => !name.startsWith('_'))),
})

/** The stored record of a type, or a blank one where there is no id. */
async function readType(type: IntervalType, id?: number): Promise<EditedType> {
  const { data: schema } = await ApiService.fetchSchema(TypeSchemata[type])
  const { service = '', resource = '' } = schema
  const query = type === 'STANDARD' ? { expands: [{ name: 'Measure' }] } : undefined
  const { data } = id
    ? await ApiService.fetchEditItem<DataRecord>(service, resource, id, query)
    : await ApiService.fetchNewItem<DataRecord>(service, resource)
  const record = reactive({ ...data, ...firstChoices(type, data) })
  Object.assign(record, consequences(type, record))
  return { type, schema, record, found: deepCopy(record) }
}

/** The type of the interval on screen, which holds exactly one. What is edited here is stored with the interval. */
export function useIntervalType(interval: () => DataRecord) {
  const screen = inject(detailsScreenKey, undefined)
  const original = computed(() => screen?.original ?? {})
  const stored = computed(() => storedType(original.value))
  const type = ref<IntervalType>(stored.value ?? 'STANDARD')
  const keyOf = (one: IntervalType): number | null => original.value[TypePrimaryKeys[one]] || null

  const { answer, failed, load } = useAnswer(async (kept?: EditedType) => kept ?? read())
  const edited = computed(() => (answer.value?.type === type.value ? answer.value : undefined))

  /** Reads it again, too, when the interval was saved or changed elsewhere: what the person has typed stays. */
  async function read(): Promise<EditedType> {
    const before = edited.value
    const fresh = await readType(type.value, keyOf(type.value) ?? undefined)
    if (before?.type === fresh.type) Object.assign(fresh.record, typedChanges(before.record, before.found))
    return fresh
  }
  void load()

  const typed = () => (edited.value ? typedChanges(edited.value.record, edited.value.found) : {})
  const others = createOthersChanges({
    schema: () => edited.value && enteredOnly(edited.value.schema),
    known: () => edited.value?.found ?? {},
    typed,
  })

  async function readAnew() {
    const fresh = await read()
    if (others.notice(fresh.found)) answer.value = fresh
  }

  /** The type as the running save has sent it. */
  let sent: EditedType | undefined
  watch(
    () => screen?.loading,
    () => (sent = undefined),
    { flush: 'sync' },
  )
  /** The type that others have given the interval while the person was editing another. */
  let othersType: IntervalType | undefined
  watch(stored, (now) => (othersType = interval()[TYPE_EDITED] && now !== type.value ? now : undefined))

  /** The service keeps the type as a record of its own: others may have changed it and not the interval. */
  async function catchUp() {
    const lost = othersType
    othersType = undefined
    if (lost) throw changedByOthers([`Metric Type (now “${TypeLabels[lost]}”)`])
    if (keyOf(type.value)) await others.takeOver(readAnew)
    // The interval gets what follows from its type.
    await nextTick()
    sent = edited.value && { ...edited.value, found: deepCopy(edited.value.record) }
  }
  const host = inject(formHostKey, undefined)
  if (host) onScopeDispose(host.beforeSending(catchUp))

  /** The stored type as the person has left it, for whoever comes back to it. Other types begin blank each time. */
  let left: EditedType | undefined

  function choose(next: IntervalType) {
    if (type.value === stored.value) left = edited.value
    type.value = next
    void load(next === stored.value ? left : undefined)
  }

  watch(interval, (now) => {
    left = undefined
    // The type is stored: only what the person has typed since is unsaved.
    if (sent && sent.record === edited.value?.record) answer.value = sent
    if (!now[TYPE_EDITED] && stored.value) type.value = stored.value
    if (type.value === stored.value) void load()
  })

  watch(
    () => edited.value && consequences(edited.value.type, edited.value.record),
    (changes) => changes && Object.assign(edited.value?.record ?? {}, changes),
  )

  // The interval is sent with the one type that it holds.
  watch(
    [interval, edited, type],
    ([item]) => {
      for (const one of Types) {
        const id = one === type.value ? keyOf(one) : null
        const record = one === edited.value?.type ? edited.value.record : null
        Object.assign(item, { [recordField(one)]: record, [TypePrimaryKeys[one]]: id })
      }
    },
    { immediate: true },
  )

  const isReplaced = computed(() => Boolean(stored.value && type.value !== stored.value))
  const isEdited = computed(() => {
    if (isReplaced.value || !edited.value) return isReplaced.value
    return Object.keys(typed()).length > 0
  })
  watch([interval, isEdited], ([item, isUnsaved]) => {
    if (isUnsaved) item[TYPE_EDITED] = true
    else delete item[TYPE_EDITED]
  })

  return { type, isReplaced, edited, failed, load, choose }
}
