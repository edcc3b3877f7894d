import { ApiService } from '../../core/api/ApiService'
import { toQueryString } from '../../core/api/queryString'
import type { QueryOperation } from '../../core/types'

/** Where the service answers that query: the whole address, as it is not this page that will ask. */
export function reportAddress(path: string, query?: QueryOperation) {
  const base = new URL(ApiService.getBaseUrl(), document.baseURI).href.replace(/\/+$/, '')
  return base + path + toQueryString(query, path.includes('?') ? '&' : '?')
}
