import { reactive, ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import type { EditMetadataEntry, Schema } from '../../core/schema'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { deepCopy } from '../../core/values'
import { storedRecord } from '../../screens/details/storeRecord'
import { storedType } from './intervalTypes'
import type { PmIntervalRow } from './startingValues'

const KEY = 'pmIntervalAssociationId'

/** Where the associations are kept, as their schema says. */
const placeOf = ({ service = '', resource = '' }: Schema) => [service, resource] as const

/** The key of the group that the asset goes by so far. */
async function readGroup(schema: Schema, { assetId, pmId }: DataRecord): Promise<number | null> {
  const { data } = await ApiService.fetchItemList<DataRecord[]>(...placeOf(schema), {
    amount: 1,
    filter: allOf(equals('pmInterval.pmIntervalGroup.pmId', pmId), equals('assetId', assetId)),
    expands: [{ name: 'PMInterval.PmIntervalGroup' }],
  })
  return data[0]?.pmInterval?.pmIntervalGroupId ?? null
}

async function readIntervals(pmIntervalGroupId: number) {
  const { data } = await ApiService.fetchItemList<Omit<PmIntervalRow, 'pmIntervalAssociation'>[]>(
    'maintenance',
    'pmintervals',
    {
      filter: allOf(equals('pmIntervalGroupId', pmIntervalGroupId), equals('disposition.status.name', 'active')),
      expands: [
        { name: 'PmIntervalTypeStandard.Measure' },
        { name: 'PmIntervalTypeAnnual.AnnualDueType' },
        { name: 'PmIntervalTypeFlexDate' },
      ],
    },
  )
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
    const { data: schema } = await ApiService.fetchSchema('pm-interval-association')
    const [entity, { data: added }, groupId] = await Promise.all([
      entities.requireEntity({ entityName: 'Vantrel.PmIntervalAssociation' }),
      ApiService.fetchNewItem<DataRecord & { editMetadata?: EditMetadataEntry[] }>(...placeOf(schema)),
      readGroup(schema, assignment),
    ])
    const { editMetadata = [], ...blank } = added
    originalPmIntervalGroupId.value = choice.pmIntervalGroupId = groupId
    return { schema, entity, editMetadata, blank }
  }
  const { answer: start, failed, take } = useAnswer<Awaited<ReturnType<typeof readStart>>>()
  const load = () => take(readStart())
  void load()

  async function readRows(groupId: number, { schema, blank }: Awaited<ReturnType<typeof readStart>>) {
    const intervals = await readIntervals(groupId)
    if (!intervals.length) return []
    const ids = intervals.map(({ pmIntervalId }) => pmIntervalId).join(',')
    const { data } = await ApiService.fetchItemList<DataRecord[]>(...placeOf(schema), {
      filter: allOf(equals('assetId', assetId), { field: 'pmIntervalId', operator: 'in', value: ids }),
    })
    return intervals.map((interval): PmIntervalRow => {
      const { pmIntervalId } = interval
      const existing = data.find((one) => one.pmIntervalId === pmIntervalId)
      // One that is stored counts as entered until its form says otherwise.
      const pmIntervalAssociation = existing
        ? { ...existing, valid: true }
        : { ...deepCopy(blank), assetId, pmIntervalId }
      return reactive({ ...interval, pmIntervalId, name: interval.name, pmIntervalAssociation })
    })
  }
  const { answer: rows, failed: haveRowsFailed, take: takeRows } = useAnswer<PmIntervalRow[]>()
  function loadRows() {
    rows.value = undefined
    if (start.value && choice.pmIntervalGroupId) void takeRows(readRows(choice.pmIntervalGroupId, start.value))
  }
  watch([start, () => choice.pmIntervalGroupId], loadRows)

  /** Stores what has been entered, one after the other. Resolves with what has failed. */
  async function store() {
    const failures: { name: string; failure: unknown }[] = []
    if (!start.value) return failures
    const { schema, entity } = start.value
    const groupId = choice.pmIntervalGroupId
    for (const { name, pmIntervalAssociation: association } of rows.value ?? []) {
      if (!association.valid) continue
      const sent = { ...association }
      for (const name of ['meter', 'valid']) delete sent[name]
      const key = sent[KEY]
      try {
        const { data } = key
          ? await ApiService.updateItem(...placeOf(schema), key, sent)
          : await ApiService.createItem(...placeOf(schema), sent)
        const stored = storedRecord(data, sent, KEY)
        Object.assign(association, stored)
        originalPmIntervalGroupId.value = groupId
        entities.updateEntityActions({ action: key ? 'update' : 'create', entity, itemId: stored[KEY] })
      } catch (failure) {
        failures.push({ name, failure })
      }
    }
    return failures
  }

  return { start, failed, load, originalPmIntervalGroupId, choice, rows, haveRowsFailed, loadRows, store }
}
