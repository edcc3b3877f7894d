import { ApiService } from '../../core/api/ApiService'
import { canCreate } from '../../core/permissions'
import type { EditMetadataEntry, Schema } from '../../core/schema'
import { schemaToEditMetadata } from '../../core/schemaFields'
import type { CardParameters, DataRecord, Entity } from '../../core/types'
import { deepCopy } from '../../core/values'
import type { ViewDefinition } from '../../core/views'

export interface RecordSource {
  view: ViewDefinition
  schema: Schema
  entity: Entity
  readonly: boolean
}

/** As much of a source as a stored record can be read with. */
interface StoredSource {
  view: ViewDefinition
  entity: Pick<Entity, 'service' | 'resource'>
  readonly?: boolean
}

/** Where the records live, and the query that goes with every read and save. */
export const placeOf = ({ view, entity }: StoredSource) => ({
  operation: undefined,
  ...(view.data ?? { service: entity.service, resource: entity.resource }),
})

export async function readStoredRecord(source: StoredSource, key: number) {
  const { service, resource, operation } = placeOf(source)
  const read = source.readonly || source.view.useGetUrlOnly ? ApiService.fetchItem : ApiService.fetchEditItem
  const { data } = await read<DataRecord>(service, resource, key, operation)
  return data
}

/** A record that isn't stored yet: from a template or blank, with what the opener has set laid over it. */
export async function readNewRecord(source: RecordSource, { templateId, dataItem }: CardParameters) {
  const { service, resource } = placeOf(source)
  const { friendlyName } = source.entity
  if ((templateId || dataItem) && !canCreate(source.entity)) {
    throw new Error(`Unauthorized: Cannot ${templateId ? 'create' : 'fetch'} ${friendlyName}`)
  }
  const { data } = templateId
    ? await ApiService.fetchEntityTemplate<DataRecord>(service, resource, templateId)
    : await ApiService.fetchNewItem<DataRecord>(service, resource)
  return { ...data, ...deepCopy(dataItem ?? {}) }
}

/** For a record that came without its edit metadata. */
export async function readEditMetadata(source: RecordSource, key?: number): Promise<EditMetadataEntry[]> {
  if (source.readonly) return []
  if (source.view.useGetUrlOnly) return schemaToEditMetadata(source.schema)
  const { service, resource, operation } = placeOf(source)
  const { data } = key
    ? await ApiService.fetchEditItem<DataRecord>(service, resource, key, operation)
    : await ApiService.fetchNewItem<DataRecord>(service, resource)
  return data.editMetadata ?? []
}
