import { reactive, ref } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { uuid4 } from '../../core/ids'
import { reasonsOf, messages } from '../../core/messages'
import type { Schema } from '../../core/schema'
import { templateMetadataSchema } from '../../core/schemaFields'
import { useEntities } from '../../core/stores/entities'
import { camelCase, kebabCase, singularize } from '../../core/text'
import type { DataRecord, Entity, EntityProperty } from '../../core/types'

/** A record that comes into being with its parent, as the tasks of a work order template do. */
export interface TemplateChildItem {
  /** Name of the collection in the singular; the schema's own name can differ. */
  schemaName: string
  uuid: string
  item: DataRecord
}

const COLLECTION = 'Collection'

/** The name by which such a record knows its collection. */
export const collectionName = ({ entityPropertyName }: Pick<EntityProperty, 'entityPropertyName'>) =>
  singularize(kebabCase(entityPropertyName))

export const isCollection = ({ fieldType }: EntityProperty) => fieldType.dataType?.typeDescription === COLLECTION

async function readCollections({ entityId }: Entity) {
  const { data } = await ApiService.get<{ templateApplicableProperties?: EntityProperty[] }>(
    `/entities/entities/gettemplatemetadata/${entityId}`,
  )
  return (data.templateApplicableProperties ?? [])
    .filter(isCollection)
    .sort((one, other) => one.entityPropertyId - other.entityPropertyId)
}

/** The schema of the records in a collection, as a list, which is empty where there is none. */
export async function readCollectionSchema(property: Pick<EntityProperty, 'entityPropertyName'>): Promise<Schema[]> {
  try {
    const { data } = await ApiService.fetchSchema(templateMetadataSchema(collectionName(property)))
    return [data]
  } catch (failure) {
    console.error(`Schema does not exist for ${property.entityPropertyName}`, failure)
    return []
  }
}

/** The records that a new record brings along from its template, until they are stored with it. */
export function useTemplateChildren() {
  const entities = useEntities()
  const schemata = ref<Schema[]>([])
  const items = ref<TemplateChildItem[]>([])
  /** Titles of schemata of which nothing is stored after all. */
  const disabled = ref<string[]>([])

  /** Takes the collections out of the new record, and reads what their editors need. */
  async function takeFrom(record: DataRecord, entity: Entity) {
    const collections = await readCollections(entity)
    items.value = collections.flatMap((property) => {
      const name = camelCase(property.entityPropertyName)
      const children: unknown = record[name]
      delete record[name]
      if (!Array.isArray(children)) return []
      return children.map((item) => ({ schemaName: collectionName(property), uuid: uuid4(), item }))
    })
    schemata.value = (await Promise.all(collections.map(readCollectionSchema))).flat()
  }

  async function saveChild({ schemaName, item }: TemplateChildItem, schema?: Schema) {
    if (!schema?.service || !schema.resource) throw new Error(`No schema for "${schemaName}"`)
    const { service, resource, entityId: keyName = '' } = schema
    const { data } = item[keyName]
      ? await ApiService.updateItem(service, resource, item[keyName], item)
      : await ApiService.createItem(service, resource, item)
    void announce(resource, data?.[keyName])
  }

  /** The list below the parent may have been read before its new records were stored. */
  async function announce(resource: string, itemId: number) {
    try {
      const entity = await entities.fetchEntity(resource)
      if (entity) entities.updateEntityActions({ action: 'create', entity, itemId })
    } catch (failure) {
      console.error(`Unable to announce a new record of ${resource}`, failure)
    }
  }

  /**
   * Stores them under their parent, once; the editors are gone afterwards. Resolves to whether all are stored, and says in
   * words which ones are missing, and why.
   */
  async function saveAll(parentKeyName: string, parentKey: number) {
    const known = schemata.value
    const schemaOf = ({ schemaName }: TemplateChildItem) =>
      known.find(({ name }) => name === templateMetadataSchema(schemaName))
    const children = items.value.filter((child) => !disabled.value.includes(schemaOf(child)?.title ?? ''))
    items.value = []
    schemata.value = []

    const missing: string[] = []
    const save = async (child: TemplateChildItem) => {
      const schema = schemaOf(child)
      child.item[parentKeyName] = parentKey
      try {
        await saveChild(child, schema)
      } catch (failure) {
        console.error(`Unable to save "${child.schemaName}"`, failure)
        missing.push(...reasonsOf(failure).map((reason) => `${schema?.title ?? child.schemaName}: ${reason}`))
      }
    }
    await Promise.all(children.map(save))
    if (missing.length) {
      messages.showMessage('Saved, but without these. Please add them again:', 'error', undefined, missing)
    }
    return missing.length === 0
  }

  return reactive({ schemata, items, disabled, takeFrom, saveAll })
}
