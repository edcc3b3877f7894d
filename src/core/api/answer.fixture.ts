import type { ApiResponse } from '../types'

/** What a call resolves with when the service answers with that data. */
export const answer = <Data>(data: Data): ApiResponse<Data> => ({ data, status: 200, headers: {} })
