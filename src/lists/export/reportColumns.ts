import { ApiService } from '../../core/api/ApiService'
import { fieldPath } from '../../core/api/queryBuilder'
import type { Schema } from '../../core/schema'
import { useEntities } from '../../core/stores/entities'
import { kebabCase } from '../../core/text'

/** A column as a list shows it. */
export interface ShownColumn {
  /** As "asset_name". */
  field: string
  title: string
  hidden?: boolean
}

/** A column as the service writes it into a file. */
export interface ExportedColumn {
  value: string
  title: string
}

const spaced = (field: string) => field.replaceAll('_', ' ')

function shownColumn({ field, title }: ShownColumn, { properties }: Schema): ExportedColumn {
  const custom = properties[field]?.customField
  if (custom) return { value: custom.customFieldName, title }
  const [, meter, figure] = /^(.+)[_ ](Last[_ ]Updated|Reading)$/.exec(field) ?? []
  if (meter) {
    // The points tell the two figures of a meter from its name.
    const value = `${spaced(meter.replaceAll('___', ' - '))}.${figure.replace(/[_ ]/, '.')}`
    return { value, title: value.replaceAll('.', ' ') }
  }
  const value = spaced(field) === title ? title : fieldPath(field, { properties })
  return { value, title: properties[value]?.title ?? value }
}

const columnsOf = ({ properties }: Schema): ShownColumn[] =>
  Object.entries(properties).map(([field, { title = field, listVisible }]) => ({ field, title, hidden: !listVisible }))

/** The columns of the list or, where it has none of its own, all that its schema shows in lists. */
export function reportColumns(schema: Schema, shown?: ShownColumn[]): ExportedColumn[] {
  const columns = shown?.length ? shown : columnsOf(schema)
  return columns.filter(({ hidden }) => !hidden).map((column) => shownColumn(column, schema))
}

/** What the records at an address of the service look like. */
export async function fetchRequestedSchema(address: string) {
  const [, , resource = ''] = new URL(address).pathname.split('/').slice(1)
  const { entityName } = await useEntities().requireEntity({ resource })
  const name = kebabCase(entityName.replace(/(Vantrel|agg)\./i, ''))
  return (await ApiService.fetchSchema(name)).data
}
