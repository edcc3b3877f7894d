import type { Call } from '../call.ts'
import { complete } from '../editing.ts'
import { json } from '../http.ts'
import type { Row } from '../query.ts'
import { list } from '../resources.ts'

/** Rows also show the photo, the meters and the custom fields of the asset that they are about. */
const assetCosts = (call: Call) => {
  if (call.query.groupBy?.length) return list('AssetCost', call)

  const { records } = call.fleet
  const assets = new Map<unknown, Row>()
  const describe = (assetId: unknown) => {
    const found = records.find('Asset', assetId)
    // What it has cost stays when an asset is gone.
    if (!found) return {}
    const asset = complete('Asset', found, { ...call, query: {} })
    const readings = Object.entries(asset).filter(([name]) => /_(Reading|Last_Updated)$/.test(name))
    return { asset, photoDocumentId: asset.photoDocumentId, ...Object.fromEntries(readings) }
  }
  const { data, total } = records.list('AssetCost', call.query, call.clock)
  const rows = [data].flat().map((row: Row) => {
    const described = assets.get(row.assetId) ?? describe(row.assetId)
    assets.set(row.assetId, described)
    return { ...row, ...described }
  })
  return json(rows, 200, { 'vantrel-total-count': String(total) })
}

export const costActions: Record<string, (call: Call) => unknown> = { 'GET analytics/assetcosts': assetCosts }
