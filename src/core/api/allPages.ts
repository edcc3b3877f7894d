import type { ApiResponse } from '../types'

/** The rows of a list that is too long to be read at once. */
export async function allPages<Row>(readPage: (page: number) => Promise<ApiResponse<Row[]>>) {
  const rows: Row[] = []
  let total = Infinity
  for (let page = 1; rows.length < total; page++) {
    const { data, headers } = await readPage(page)
    rows.push(...data)
    // The total may count rows that the service doesn't hand out.
    total = data.length ? Number(headers['vantrel-total-count'] ?? 0) : 0
  }
  return rows
}
