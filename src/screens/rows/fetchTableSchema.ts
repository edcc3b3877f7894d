import { shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { kebabCase } from '../../core/text'
import type { Entity } from '../../core/types'
import { useTableSchema } from './useTableSchema'

/** What a query for such records can name: their fields, with the custom ones. */
export async function fetchTableSchema(entity: Entity) {
  const { data } = await ApiService.fetchSchema(schemaName(entity))
  const { tableSchema, fetchColumns } = useTableSchema(shallowRef(data))
  if (!(await fetchColumns(entity))) throw new Error('The custom fields could not be read.')
  return tableSchema.value ?? data
}

export const schemaName = ({ entityName }: Entity) => kebabCase(entityName.replace(/^Vantrel\./, ''))
