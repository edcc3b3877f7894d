import { allOf, equals } from '../core/api/query'
import type { InputResource } from '../core/schema'

/**
 * Where one level of the maintenance code is looked up: the codes that the fleet uses, by their number. `parent` is the
 * field of the level above, whose codes the others belong to.
 */
export function codeResource(level: 'System' | 'Assembly' | 'Component', parent?: string): InputResource {
  const code = `${level.toLowerCase()}Code`
  const number = { field: `${code}.code` }
  const description = { field: `${code}.description` }
  const above = parent ? [{ field: `${code}.${parent}`, operator: 'eq', sourceValue: parent }] : []
  return {
    service: 'maintenance',
    resource: `${code.toLowerCase()}configs`,
    value: `${code}Id`,
    labels: {
      selected: { fields: [number, { text: ' ' }, description] },
      rows: [
        {
          columns: [
            { ...number, style: 'font-weight:bold;font-size:1.1em;' },
            { text: ' ' },
            { ...description, style: 'font-weight:normal;font-size:1.1em;' },
          ],
        },
      ],
    },
    operation: {
      expands: [{ name: 'Disposition' }, { name: `${level}Code` }],
      filter: allOf(equals('disposition.status.name', 'Active'), ...above),
      orderBy: [{ field: number.field, dir: 'asc' }],
    },
  }
}
