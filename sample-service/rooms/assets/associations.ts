/*
 * Links assets to the assets they belong to and shows each link from both ends. One
 * AssetAssociation record holds parent and associated asset, and the two blocks, the ordinary
 * schema and the reverse schema differ only in which end they look from. New links pass through
 * createAssociation, which turns away an asset paired with itself before the record is created.
 */
import { asRecord, type Call } from '../../call.ts'
import { expandsFor, schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, type Kind, kindNamed, lookUp, text, workshop } from '../../definitions/kind.ts'
import { type Related, relatedBlock } from '../../definitions/related.ts'
import { answer, create } from '../../editing.ts'
import { Refusal } from '../../http.ts'

/** Which asset belongs to which, and what for. */
const together = [
  ['2201', '1102', 'Drives ahead of wide loads'],
  ['1102', '3301', 'Is taken along to small sites'],
]

const other = lookUp('Associated Asset', 'Asset', { required: true, column: true, opens: 'asset-details' })
/**
 * The copy stays a required lookup and is only marked as not visible in the details. Each schema
 * hides the end from which the user is looking.
 */
const unseen = { ...other, control: { detailVisible: false } }
const purpose = text('Purpose', { column: true })

/** For the screen of an asset: what belongs to it, and what it belongs to. */
export const associationsOfAsset = [
  associated({ title: 'Associated Assets', by: 'parentAssetId', shows: 'asset' }),
  associated({ title: 'Belongs To', by: 'assetId', shows: 'parentAsset' }),
]

/**
 * As a function declaration it can be called by associationsOfAsset above, before its own place in
 * the module; an arrow function in a const could not.
 */
function associated({ title, by, shows }: { title: string; by: string; shows: string }) {
  const related: Related = {
    lists: 'AssetAssociation',
    title,
    by,
    rows: [[`${shows}.primaryAssetIdentifier`, `${shows}.name`], ['purpose']],
    orderBy: `${shows}.primaryAssetIdentifier`,
  }
  // The block has to wait for the kinds, so this hands back a function that is called once they
  // are known.
  return (kinds: Kind[]) => {
    const block = relatedBlock(related)(kinds)
    // People add associations on the screen of the asset that others belong to.
    return { ...block, relationship: { ...block.relationship, showAddButton: by === 'parentAssetId' } }
  }
}

/** The same record as the associated asset sees it. */
const reverseSchema = ({ fleet: { records } }: Call) => {
  const association = records.kindNamed('AssetAssociation')
  // The two ends swap roles here: the parent can be chosen and the associated asset is hidden.
  // Spreading into a new object leaves the registered kind as it was.
  const fields = { parentAssetId: other, assetId: unseen, purpose }
  return schemaOf({ ...association, schema: 'asset-reverse-association', fields }, records.kinds)
}

const createAssociation = (call: Call) => {
  const { assetId, parentAssetId } = asRecord(call.body)
  // Without the first check, a body lacking both ids would be refused for the wrong reason, since
  // undefined equals undefined.
  if (assetId && assetId === parentAssetId) throw new Refusal(400, 'An asset can not belong to itself.')
  return answer('AssetAssociation', create('AssetAssociation', call.body, call), call)
}

export const associations: Feature = {
  kinds: [
    kind('AssetAssociation', 'assets', 'assetAssociations', {
      entityId: 372,
      shownBy: ['purpose'],
      may: { create: ['manager'], update: ['manager'], delete: ['manager'] },
      fields: { assetId: other, parentAssetId: unseen, purpose },
    }),
  ],
  cards: [
    {
      name: 'asset-association-details',
      title: 'Associated Asset',
      for: workshop,
      view: (kinds) => ({
        name: 'AssetAssociationDetails',
        title: 'Associated Asset',
        type: 'DETAIL',
        data: {
          service: 'assets',
          resource: 'assetassociations',
          operation: { expands: expandsFor(kindNamed('AssetAssociation', kinds), kinds) },
        },
      }),
    },
  ],
  actions: {
    'GET uimanagement/schema/asset-reverse-association': reverseSchema,
    'POST assets/assetassociations/create': createAssociation,
  },
  // The assets must be filled first, because they are found by their identifiers. Asset 1102
  // stands on both sides, belonging to 2201 and having 3301, so its screen has an entry in both
  // blocks.
  fill: ({ add, all }) => {
    const assetId = (number: string) => all('Asset').find((asset) => asset.primaryAssetIdentifier === number)?.assetId
    for (const [parent, number, purpose] of together) {
      add('AssetAssociation', { parentAssetId: assetId(parent), assetId: assetId(number), purpose })
    }
  },
}
