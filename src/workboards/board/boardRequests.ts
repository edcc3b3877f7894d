import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import { asList, getList } from '../../core/api/getList'
import { toQueryString } from '../../core/api/queryString'
import type { DataRecord, QueryOperation } from '../../core/types'
import type { BoardRequest } from './boardKind'

/** The requests of a board, each by the service's name for it. They all answer with the rows of the board's page. */
export function boardRequests(area: 'maintenance' | 'procurement') {
  const path = (action: string) => `/${area}/workboard/${action}`

  /** Sends only those of the ids that are named here. */
  const change =
    (method: 'post' | 'put') =>
    (action: string, ...names: string[]): BoardRequest =>
    async (ids, operation) => {
      const urlParameters = Object.fromEntries(names.flatMap((name) => (ids[name] ? [[name, ids[name]]] : [])))
      return asList(
        await ApiHttpClient[method]<DataRecord[]>(path(action) + toQueryString({ operation, urlParameters })),
      )
    }

  return {
    read: (action: string) => (operation: QueryOperation) => getList<DataRecord[]>(path(action), operation),
    create: change('post'),
    update: change('put'),
  }
}
