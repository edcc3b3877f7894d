import type { QueryOperation } from '../types'
import { deepCopy } from '../values'
import { ApiService } from './ApiService'

/** For blocks that show one figure, whether it is counted from a list or comes from the analytics. */
export const apidata = {
  fetchData(area: string, resource: string, operation?: QueryOperation) {
    if (area !== 'analytics') return ApiService.fetchItemList(area, resource, operation)
    // The conditions for the current month go into the operation, which the block keeps and sends again.
    return ApiService.fetchItemAnalyticsCurrent(resource, deepCopy(operation))
  },
  fetchItemAnalyticsCurrent: ApiService.fetchItemAnalyticsCurrent,
  fetchItemList: ApiService.fetchItemList,
}
