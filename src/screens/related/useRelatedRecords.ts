import { computed, ref, shallowRef, watch } from 'vue'
import { allPages } from '../../core/api/allPages'
import { ApiService } from '../../core/api/ApiService'
import { readAhead } from '../../core/api/readAhead'
import type { Schema } from '../../core/schema'
import { useEntities } from '../../core/stores/entities'
import { useUser } from '../../core/stores/user'
import type { DataRecord, Entity } from '../../core/types'
import type { RelationshipDefinition } from '../../core/views'
import { groupTitle } from '../rows/groupTitle'
import { detailsOf, relatedPath, relatedQuery, type Relation } from './relation'
import { useRecordRows } from '../blocks/useRecordRows'

interface RelatedGroup {
  /** Without one, the relationship doesn't group its records. */
  title?: string
  rows: DataRecord[]
}

async function readSchema({ model, schema }: RelationshipDefinition) {
  if (!model && schema) return schema
  try {
    return (await ApiService.fetchSchema(model ?? '')).data
  } catch (failure) {
    if (!schema) throw failure
    return schema
  }
}

/**
 * The records that belong to another one, as a relationship describes them: the first fifty, and how many there are. On
 * paper, where nobody can ask for the rest, `isWhole` reads all of them.
 */
export function useRelatedRecords(relation: Relation, given: { isWhole?: boolean } = {}) {
  const isWhole = ref(given.isWhole)
  const entities = useEntities()
  const user = useUser()
  const schema = shallowRef<Schema>()
  const entity = shallowRef<Entity | null>(null)
  /** The kind of record that is made when one is added, where that is another one than is listed. */
  const detailEntity = shallowRef<Entity | null>(null)

  const query = computed(() => schema.value && relatedQuery(relation, schema.value, user.data))
  /** Where the records are read, if not as their own resource. */
  const path = computed(() => {
    const { url } = relation.relationship.defaults
    return url && relatedPath(url, relation.item)
  })

  const fetchNamed = (name: string) => entities.fetchEntityAdvanced({ entityName: `Vantrel.${name}` })

  async function readDefinition() {
    const { relationship } = relation
    const read = await readSchema(relationship)
    const { relationshipEntityName, resource = '' } = read
    // The records needn't wait until their kind is known.
    if (!isWhole.value) readAhead(() => readPage(read, 1))
    const listed = relationshipEntityName
      ? await fetchNamed(relationshipEntityName)
      : await entities.fetchEntity(resource)
    if (!listed) throw new Error('Something went wrong')

    const { entityName: named } = detailsOf(relationship)
    if (named) detailEntity.value = await fetchNamed(relationship.schema?.relationshipEntityName ?? named)
    entity.value = listed
    schema.value = read
    return read
  }

  function readPage(known: Schema, page: number) {
    const { service = '', resource = '' } = known
    const pageQuery = { ...relatedQuery(relation, known, user.data), page }
    return path.value
      ? ApiService.getList<DataRecord[]>(path.value, pageQuery)
      : ApiService.fetchItemList<DataRecord[]>(service, resource, pageQuery)
  }

  async function readRecords(known: Schema) {
    if (isWhole.value) {
      const records = await allPages((page) => readPage(known, page))
      return { records, total: records.length }
    }
    const { data, headers } = await readPage(known, 1)
    return { records: data, total: Number.parseInt(headers['vantrel-total-count']) }
  }

  async function read() {
    const known = schema.value ?? (await readDefinition())
    const { records, total } = await readRecords(known)
    const { groupBy = [] } = query.value ?? {}
    const groups: RelatedGroup[] = groupBy.length
      ? records.map(({ key, items }) => ({ title: groupTitle(key, groupBy, known), rows: items }))
      : [{ rows: records }]
    return { groups: groups.filter(({ rows }) => rows.length), total }
  }

  const { rows, reading, failed, load } = useRecordRows(read, ({ entityId }) =>
    [entity.value, detailEntity.value].some((own) => own?.entityId === entityId),
  )
  // The parent may have got other values that its related records are found by.
  watch(
    () => schema.value && JSON.stringify([path.value, query.value]),
    (_, before) => before && load(),
  )

  /** From now on all records show. */
  function loadAll() {
    isWhole.value = true
    return load()
  }

  return { schema, entity, detailEntity, rows, reading, failed, load, loadAll }
}
