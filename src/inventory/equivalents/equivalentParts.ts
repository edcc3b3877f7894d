import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { inTime } from '../../core/inTime'
import type { DataRecord } from '../../core/types'
import { announce } from '../../core/useEntityActions'
import { removeNestedObjects } from '../../core/values'
import { asStored } from '../../core/api/asStored'

/** A part. All parts of one group can stand in for one another. */
interface Part extends DataRecord {
  partId: number
  componentCodeId: number | null
  manufacturerIdentifier: string
  equivalentPartsId: number | null
}

export const fetchPart = async (partId: number) =>
  (await inTime(ApiService.fetchItem<Part>('inventory', 'parts', partId))).data

/** Changes nothing else of the part, which the screen around may be saving just now. */
async function setGroup(partId: number, equivalentPartsId: number | null) {
  const changed = { ...removeNestedObjects(await fetchPart(partId)), equivalentPartsId }
  await ApiService.updateItem('inventory', 'parts', partId, changed)
  announce('Vantrel.Part', 'update', partId)
}

async function createGroup({ componentCodeId, manufacturerIdentifier }: Part) {
  const ofCode = { filter: allOf(equals('componentCodeId', componentCodeId)) }
  const { data: configs } = await ApiService.fetchItemList<DataRecord[]>('maintenance', 'componentcodeconfigs', ofCode)
  if (!configs[0]) throw new Error('The maintenance code of this part has no configuration, which equivalents need.')
  const { data } = await ApiService.createItem('inventory', 'equivalentparts', {
    equivalentPartsId: 0,
    componentCodeConfigId: configs[0].componentCodeConfigId,
    equivalentPartsName: manufacturerIdentifier,
  })
  return Number(asStored(data, {}, 'equivalentPartsId').equivalentPartsId)
}

/** The other part comes into the group of this one; or this one into its group, if it has none itself. */
export async function tieParts(partId: number, otherId: number) {
  const [part, other] = await Promise.all([fetchPart(partId), fetchPart(otherId)])
  const group = part.equivalentPartsId ?? other.equivalentPartsId ?? (await createGroup(part))
  // The other one first: should this one fail, the next try finds the group there.
  await setGroup(otherId, group)
  await setGroup(partId, group)
}

export const leaveGroup = (partId: number) => setGroup(partId, null)

/** Puts a part into the group, and only then takes out the one whose place it takes. */
export async function joinGroup(group: number, partId: number, formerId?: number) {
  await setGroup(partId, group)
  if (formerId && formerId !== partId) await leaveGroup(formerId)
}
