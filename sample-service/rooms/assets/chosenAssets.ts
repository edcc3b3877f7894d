import type { Call } from '../../call.ts'
import { type Kind, lowerFirst } from '../../definitions/kind.ts'
import { relationship } from '../../definitions/related.ts'
import { update } from '../../editing.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'

/** The assets of a campaign, or whatever else has some, which are all chosen at once. */
export const replaceAssets = (owner: string, row: Row, assets: Row[], { all, add, remove, kindNamed }: Records) => {
  const ownerKey = `${lowerFirst(owner)}Id`
  const { name, key } = kindNamed(`${owner}Asset`)
  for (const one of all(name)) if (one[ownerKey] === row[ownerKey]) remove(name, one[key])
  for (const { assetId } of assets) add(name, { [ownerKey]: row[ownerKey], assetId })
}

/** The assets that the query selects take the place of those before. The record keeps the query. */
export const chooseAssets = (owner: string, row: Row, call: Call) => {
  const { query, clock, fleet } = call
  update(owner, row[`${lowerFirst(owner)}Id`], { operationJson: JSON.stringify(query) }, call)
  const { data } = fleet.records.list('Asset', { filter: query.filter }, clock)
  replaceAssets(owner, row, [data].flat(), fleet.records)
  return {}
}

/** The block of chosen assets on the screen of their owner. */
export const assetsBlock = (owner: string) => (kinds: Kind[]) => {
  const own = relationship(
    {
      lists: `${owner}Asset`,
      by: `${lowerFirst(owner)}Id`,
      rows: [['asset.primaryAssetIdentifier', 'asset.name']],
      orderBy: 'asset.primaryAssetIdentifier',
      opens: 'asset-details',
      key: 'assetId',
    },
    kinds,
  )
  const assets = relationship({ lists: 'Asset', orderBy: 'primaryAssetIdentifier' }, kinds)
  return { name: `${owner}Assets`, title: 'Assets', relationships: { [`${lowerFirst(owner)}Assets`]: own, assets } }
}
