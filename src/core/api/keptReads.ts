import type { Schema } from '../schema'
import { deployment } from '../deployment'
import { useCache } from '../stores/cache'
import type { ApiResponse, DataRecord, Entity, FieldType } from '../types'
import { isRecord } from '../values'
import { type CardDefinition, firstView } from '../views'
import { ApiHttpClient } from './ApiHttpClient'
import { getList } from './getList'
import { allOf, equals } from './query'
import { toQueryString } from './queryString'

/** The field to search entities by, and the value sought. */
export type EntityKey = Partial<Pick<Entity, 'resource' | 'entityName' | 'entityId'>>

/** Whoever gets a definition may change it. Unlike in copies made with `deepCopy`, its dates become text. */
const copyOf = <Definition>(definition: Definition): Definition => JSON.parse(JSON.stringify(definition))

const answerWith = <Data>(data: Data): ApiResponse<Data> => ({ data, status: 200, headers: {} })

/** What is kept stays until a reload: nothing may be that isn't what was asked for. */
function ensure(isRight: boolean, expected: string) {
  if (!isRight) throw new Error(`The service did not answer with ${expected}.`)
}

function kept<Definition extends { name?: string }>(list: Definition[], name: string) {
  return deployment.disableCachedEntities ? undefined : list.find((definition) => definition.name === name)
}

/**
 * Reads that are answered from what was fetched before. For an entity or a field type, screens use the store of that
 * name, which hands out the record itself.
 */
export const keptReads = {
  async fetchSchema(name: string): Promise<ApiResponse<Schema>> {
    const cache = useCache()
    const schema = kept(cache.schema, name)
    if (schema) return answerWith(copyOf(schema))

    const answer = await ApiHttpClient.get<Schema>(`/uimanagement/schema/${encodeURIComponent(name)}`)
    ensure(isRecord(answer.data) && isRecord(answer.data.properties), 'the description of this screen')
    answer.data.name = name
    cache.schema.push(answer.data)
    return { ...answer, data: copyOf(answer.data) }
  },

  /** The cards store keeps what it has fetched. */
  async fetchCard(name: string): Promise<ApiResponse<CardDefinition>> {
    const card = kept(useCache().cards, name)
    if (card) return answerWith(copyOf(card))

    const answer = await ApiHttpClient.get<CardDefinition>(`/uimanagement/cards/card-${encodeURIComponent(name)}`)
    ensure(isRecord(answer.data) && Boolean(firstView(answer.data)), 'the description of this screen')
    return answer
  },

  /** Resolves with a list of at most one entity: the kept record itself. */
  async fetchEntityAdvanced(key: EntityKey): Promise<ApiResponse<Entity[]>> {
    const cache = useCache()
    const [[field, value]] = Object.entries(key)
    const entity = cache.entities.find((entity: DataRecord) => {
      const own = entity[field]
      return (typeof own === 'string' ? own.toLowerCase() : own) === value
    })
    if (entity) return answerWith([entity])

    const answer = await getList<Entity[]>('/entities/entities', { filter: allOf(equals(field, value)) })
    ensure(
      answer.data.every((entity) => isRecord(entity) && Boolean(entity.entityId)),
      'a kind of record',
    )
    if (answer.data[0]) cache.entities.push(answer.data[0])
    return answer
  },

  /** Asks each time: it is the field types store that answers from a list. */
  async fetchFieldType(id: number): Promise<ApiResponse<FieldType>> {
    const query = toQueryString({ expands: [{ name: 'DataType' }] })
    const answer = await ApiHttpClient.get<FieldType>(`/entities/fieldtypes/${encodeURIComponent(id)}${query}`)
    ensure(isRecord(answer.data), 'a kind of field')
    useCache().fieldTypes.push(answer.data)
    return answer
  },
}
