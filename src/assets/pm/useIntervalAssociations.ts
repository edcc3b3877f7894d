/*
 * Loads and stores the associations between one asset and the intervals of a PM. `readStart`
 * fetches the schema, a blank record and the group in force. Once that has arrived, or when
 * another group is chosen, the watcher reads the intervals of the group with their associations.
 * The forms edit `associations`, which `rows` joins to the intervals. To save, `catchUp` has to
 * come before `store`: it merges what has changed on the service, and throws if the group in force
 * has become one that is neither the known nor the chosen one.
 */
import { computed, reactive, ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { asStored } from '../../core/api/asStored'
import { Warning } from '../../core/messages'
import type { EditMetadataEntry, Schema } from '../../core/schema'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { announce } from '../../core/useEntityActions'
import { deepCopy } from '../../core/values'
import { createEditedRecord } from '../../screens/saving/editedRecord'
import { storedType } from './intervalTypes'
import type { PmIntervalRow } from './startingValues'

const KEY = 'pmIntervalAssociationId'

/** Where the associations are kept, as their schema says. */
const placeOf = ({ service = '', resource = '' }: Schema) => [service, resource] as const

/** The key of the group that the asset goes by so far. */
async function readGroup(schema: Schema, { assetId, pmId }: DataRecord): Promise<number | null> {
  // One association is enough, since only its group is of interest. An asset without any has no
  // group yet, and the result is null.
  const { data } = await ApiService.fetchItemList<DataRecord[]>(...placeOf(schema), {
    amount: 1,
    filter: allOf(equals('pmInterval.pmIntervalGroup.pmId', pmId), equals('assetId', assetId)),
    expands: [{ name: 'PMInterval.PmIntervalGroup' }],
  })
  return data[0]?.pmInterval?.pmIntervalGroupId ?? null
}

type Interval = Pick<PmIntervalRow, 'pmIntervalId' | 'name'> & DataRecord

async function readIntervals(pmIntervalGroupId: number) {
  const { data } = await ApiService.fetchItemList<Interval[]>('maintenance', 'pmintervals', {
    filter: allOf(equals('pmIntervalGroupId', pmIntervalGroupId), equals('disposition.status.name', 'active')),
    expands: [
      { name: 'PmIntervalTypeStandard.Measure' },
      { name: 'PmIntervalTypeAnnual.AnnualDueType' },
      { name: 'PmIntervalTypeFlexDate' },
    ],
  })
  // An interval without the key of a type is left out, as there would be no telling what to ask
  // for.
  return data.filter(storedType)
}

/** The group of intervals that an asset goes by for one PM, and the values from which they are counted. */
export function useIntervalAssociations(assignment: DataRecord, entityId: number) {
  const entities = useEntities()
  const { assetId, pmId } = assignment

  /** The group in force, and the chosen one with the PM that it belongs to. */
  const originalPmIntervalGroupId = ref<number | null>(null)
  const choice = reactive<DataRecord & { pmIntervalGroupId: number | null }>({ pmId, pmIntervalGroupId: null })

  async function readStart() {
    const { entityName } = await entities.requireEntity({ entityId })
    if (entityName === 'Vantrel.Asset') throw new Error('unsupported on entity `Vantrel.Assets`')
    // The schema has to come first, because it says where the blank record and the associations
    // are found. The rest can then be read at the same time.
    const { data: schema } = await ApiService.fetchSchema('pm-interval-association')
    const [entity, { data: added }, groupId] = await Promise.all([
      entities.requireEntity({ entityName: 'Vantrel.PmIntervalAssociation' }),
      ApiService.fetchNewItem<DataRecord & { editMetadata?: EditMetadataEntry[] }>(...placeOf(schema)),
      readGroup(schema, assignment),
    ])
    // The edit metadata is split off so that it is neither copied into each new row nor sent with
    // it.
    const { editMetadata = [], ...blank } = added
    originalPmIntervalGroupId.value = choice.pmIntervalGroupId = groupId
    return { schema, entity, editMetadata, blank }
  }
  type Start = Awaited<ReturnType<typeof readStart>>
  const { answer: start, failed, load } = useAnswer(readStart)
  void load()

  async function readAssociations(intervals: Interval[], { schema, blank }: Start) {
    // Without intervals there would be an empty list of keys to filter by, so nothing is asked.
    if (!intervals.length) return {}
    const ids = intervals.map(({ pmIntervalId }) => pmIntervalId).join(',')
    const { data } = await ApiService.fetchItemList<DataRecord[]>(...placeOf(schema), {
      filter: allOf(equals('assetId', assetId), { field: 'pmIntervalId', operator: 'in', value: ids }),
    })
    // There is an entry for each interval, stored or not, so that `rows` and `store` can look it
    // up by key. Each new one gets its own copy of the blank record, or forms would share nested
    // values.
    const associations = intervals.map(({ pmIntervalId }): [number, DataRecord] => {
      const existing = data.find((one) => one.pmIntervalId === pmIntervalId)
      // A stored association counts as entered until its form says otherwise.
      return [pmIntervalId, existing ? { ...existing, valid: true } : { ...deepCopy(blank), assetId, pmIntervalId }]
    })
    return Object.fromEntries(associations)
  }

  async function readGroupRows(groupId: number, from: Start) {
    const intervals = await readIntervals(groupId)
    return { intervals, associations: await readAssociations(intervals, from) }
  }
  const { answer: group, failed: haveRowsFailed, load: loadGroupRows } = useAnswer(readGroupRows)
  function loadRows() {
    // The rows of the former group disappear at once, and not only when the new ones have arrived.
    group.value = undefined
    if (start.value && choice.pmIntervalGroupId) void loadGroupRows(choice.pmIntervalGroupId, start.value)
  }
  // Either may come first: until the start is there and a group is chosen, `loadRows` only clears
  // the rows.
  watch([start, () => choice.pmIntervalGroupId], loadRows)

  /** What stands in the forms, by the key of the interval. */
  const associations = ref<Record<number, DataRecord>>({})
  // The titles are worked out on demand, from the group shown at that time. `titlesOf` is declared
  // below, so this function must not be called before setup has got past it.
  const { show, showNewer, catchUp } = createEditedRecord(associations, () => ({
    name: 'pm-interval-associations',
    properties: Object.fromEntries(group.value?.intervals.flatMap(titlesOf) ?? []),
  }))
  // The fields are named by their path in `associations`, such as `5.dueMonth`, and the name of
  // the interval tells equal fields of several forms apart.
  const titlesOf = ({ pmIntervalId, name }: Interval) =>
    Object.entries(start.value?.schema.properties ?? {}).map(([field, { title }]) => [
      `${pmIntervalId}.${field}`,
      { title: title && `${title} of ${name}` },
    ])
  // This has to happen synchronously: `rows` follows from `group` at once, and would otherwise
  // hold intervals whose association is still undefined.
  watch(group, (read) => read && show(read.associations), { flush: 'sync' })
  const rows = computed(() =>
    group.value?.intervals.map((interval): PmIntervalRow => ({
      ...interval,
      pmIntervalAssociation: associations.value[interval.pmIntervalId],
    })),
  )

  async function readAnew() {
    if (!start.value || !group.value) return {}
    const { intervals } = group.value
    const [groupId, stored] = await Promise.all([
      readGroup(start.value.schema, assignment),
      readAssociations(intervals, start.value),
    ])
    // If group 3 was in force and 4 is chosen here, then finding 3 or 4 is fine, while 5 means
    // that somebody else has decided otherwise.
    const isKnown = [originalPmIntervalGroupId.value, choice.pmIntervalGroupId].includes(groupId)
    // Recorded before the warning is thrown, so that saving again finds a known group and goes
    // through.
    originalPmIntervalGroupId.value = groupId
    if (isKnown) return stored
    // What was stored of the chosen group is gone: all that stands here would be new.
    const entered = Object.entries(associations.value).map(([id, one]) => [id, { ...one, [KEY]: stored[id][KEY] }])
    show(stored, Object.fromEntries(entered))
    throw new Warning('Somebody has chosen another PM Interval for this asset. Save again to store yours.')
  }

  /** Stores what has been entered, one after the other. Resolves with what has failed. */
  async function store() {
    const failures: { name: string; failure: unknown }[] = []
    if (!start.value) return failures
    const { schema } = start.value
    // Held from the start, since the choice may change while the requests are under way.
    const groupId = choice.pmIntervalGroupId
    for (const { name, pmIntervalId } of group.value?.intervals ?? []) {
      // `valid` is a mark of the form and is not sent. Rows without it are skipped silently;
      // `findFault` is what tells whether too few are entered.
      const { valid, ...sent } = associations.value[pmIntervalId]
      if (!valid) continue
      delete sent.meter
      const key = sent[KEY]
      // A creation that fails is announced with the empty key it started from, as no other is
      // known.
      let itemId = key
      try {
        const { data } = key
          ? await ApiService.updateItem(...placeOf(schema), key, sent)
          : await ApiService.createItem(...placeOf(schema), sent)
        const stored = asStored(data, sent, KEY)
        itemId = stored[KEY]
        // Done after each row, so that a later save goes on from here: a created row now has its
        // key and will be updated. `valid` is put back because it was taken out above, and without
        // it the row would be skipped next time.
        showNewer({ [pmIntervalId]: { ...sent, ...stored, valid } })
        // One stored row is enough to make the chosen group the one in force, even if others fail.
        originalPmIntervalGroupId.value = groupId
      } catch (failure) {
        failures.push({ name, failure })
      }
      // Also when the answer got lost: it may be stored all the same.
      announce('Vantrel.PmIntervalAssociation', key ? 'update' : 'create', itemId)
    }
    return failures
  }

  return {
    start,
    failed,
    load,
    originalPmIntervalGroupId,
    choice,
    rows,
    haveRowsFailed,
    loadRows,
    /** Before it is stored: takes over what others have changed since it was read. */
    catchUp: () => catchUp(readAnew),
    store,
  }
}
