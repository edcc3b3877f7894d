import type { Call } from '../call.ts'
import { complete, existing } from '../editing.ts'
import { json } from '../http.ts'
import type { Row } from '../query.ts'
import { list } from '../resources.ts'

/** Rows also show the photo, the meters and the custom fields of the asset that they are about. */
const assetCosts = (call: Call) => {
  if (call.query.groupBy?.length) return list('AssetCost', call)

  const assets = new Map<unknown, Row>()
  const describe = (assetId: unknown) => {
    const asset = complete('Asset', existing('Asset', assetId, call), { ...call, query: {} })
    const readings = Object.entries(asset).filter(([name]) => /_(Reading|Last_Updated)$/.test(name))
    return { asset, photoDocumentId: asset.photoDocumentId, ...Object.fromEntries(readings) }
  }
  const { records } = call.fleet
  const { data, total } = records.list('AssetCost', call.query, call.clock)
  const rows = [data].flat().map((row: Row) => {
    const described = assets.get(row.assetId) ?? describe(row.assetId)
    assets.set(row.assetId, described)
    return { ...row, ...described }
  })
  return json(rows, 200, { 'vantrel-total-count': String(total) })
}

export const costActions: Record<string, (call: Call) => unknown> = { 'GET analytics/assetcosts': assetCosts }
