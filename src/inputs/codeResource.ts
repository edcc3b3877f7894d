import { allOf, equals } from '../core/api/query'
import type { InputResource } from '../core/schema'

/** "010 Engine", given the fields that hold the number and the words of a code. */
export function codeLabels(number: string, words: string): InputResource['labels'] {
  const columns = [
    { field: number, style: 'font-weight:bold;font-size:1.1em;' },
    { text: ' ' },
    { field: words, style: 'font-weight:normal;font-size:1.1em;' },
  ]
  return { selected: { fields: [{ field: number }, { text: ' ' }, { field: words }] }, rows: [{ columns }] }
}

/**
 * Where one level of the maintenance code is looked up: the codes that the fleet uses, by their number. `parent` is the
 * field of the level above, whose codes the others belong to.
 */
export function codeResource(level: 'System' | 'Assembly' | 'Component', parent?: string): InputResource {
  const code = `${level.toLowerCase()}Code`
  const number = `${code}.code`
  const above = parent ? [{ field: `${code}.${parent}`, operator: 'eq', sourceValue: parent }] : []
  return {
    service: 'maintenance',
    resource: `${code.toLowerCase()}configs`,
    value: `${code}Id`,
    labels: codeLabels(number, `${code}.description`),
    operation: {
      expands: [{ name: 'Disposition' }, { name: `${level}Code` }],
      filter: allOf(equals('disposition.status.name', 'Active'), ...above),
      orderBy: [{ field: number, dir: 'asc' }],
    },
  }
}
