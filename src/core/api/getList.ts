import type { ApiResponse, DataValue } from '../types'
import { ApiHttpClient } from './ApiHttpClient'

/** A GET whose answer every caller may take for a list. The service says "no content" for an empty one. */
export async function getList<Data = DataValue>(path: string): Promise<ApiResponse<Data>> {
  const answer = await ApiHttpClient.get(path)
  if (answer.status === 204) answer.data = []
  if (!Array.isArray(answer.data)) throw new Error('The service did not answer with a list.')
  return answer
}
