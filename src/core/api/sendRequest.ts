import type { AxiosInstance, AxiosRequestConfig } from 'axios'
import type { ApiResponse } from '../types'

/** Sends a request of an instance that takes every status for an answer, and gives the plain answer. */
export async function sendRequest(http: AxiosInstance, config: AxiosRequestConfig): Promise<ApiResponse> {
  const { status, headers, data } = await http.request(config).catch(transportFailure)
  const plainHeaders = Object.entries(headers).map(([name, value]) => [name.toLowerCase(), String(value)])
  return { status, headers: Object.fromEntries(plainHeaders), data }
}

/** Without the request that axios attaches: it holds tokens, and failures are logged. */
function transportFailure(failure: Error): never {
  throw new Error('The service could not be reached. Please check your connection.', { cause: failure.message })
}

export const isSuccess = ({ status }: ApiResponse) => status >= 200 && status < 300
