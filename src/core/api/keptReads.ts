import type { Schema } from '../schema'
import { deployment } from '../deployment'
import { useCache } from '../stores/cache'
import type { ApiResponse } from '../types'
import { isRecord } from '../values'
import { type CardDefinition, firstView } from '../views'
import { ApiHttpClient } from './ApiHttpClient'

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

/** Reads that are answered from what was fetched before. */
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
}
