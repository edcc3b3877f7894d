import type { Row } from './query.ts'
import type { Records } from './records.ts'

/** Lists of assets show the newest reading of each meter as columns of their own. */
export const showReading = ({ find }: Records, { meterAssociationId, reading, readingTime }: Row) => {
  const { assetId, meterId } = find('MeterAssociation', meterAssociationId) ?? {}
  const meter = find('Meter', meterId)?.meterName
  const asset = find('Asset', assetId)
  if (!asset || String(asset[`${meter}_Last_Updated`] ?? '') > String(readingTime)) return
  Object.assign(asset, { [`${meter}_Reading`]: reading, [`${meter}_Last_Updated`]: readingTime })
}
