import { allOf, equals } from '../core/api/query'
import type { InputResource, LabelPart } from '../core/schema'
import type { QueryFilter } from '../core/types'

/** Names of fields, with the texts between them. */
type Label = (string | { text: string })[]
type Conditions = QueryFilter['filters']

interface LookUp {
  from: [service: string, resource: string]
  /** The field that is the value. */
  value: string
  /** What the field shows of a choice. */
  label: Label
  /** What the list shows of each, line by line, if not the same. */
  lines?: Label[]
  sort?: string[]
  expands?: string[]
  where?: Conditions
  amount?: number
}

const partsOf = (label: Label): LabelPart[] => label.map((part) => (typeof part === 'string' ? { field: part } : part))

/** A look-up among records of the service. */
export const lookUp = ({
  from: [service, resource],
  value,
  label,
  lines = [label],
  sort = [],
  expands = [],
  where = [],
  amount,
}: LookUp): InputResource => ({
  service,
  resource,
  value,
  labels: {
    selected: { fields: partsOf(label) },
    rows: lines.map((line, place) => ({
      columns: partsOf(line).map((part) => ({ ...part, style: place ? 'font-size: 0.9em' : 'font-weight: 700' })),
    })),
  },
  operation: {
    ...(amount && { amount }),
    filter: allOf(...where),
    orderBy: sort.map((field) => ({ field, dir: 'asc' })),
    expands: expands.map((name) => ({ name })),
  },
})

export const active = equals('disposition.status.name', 'Active')

/** Only what has the same value as a field of the record that is being edited. */
export const sameAs = (field: string, sourceValue = field): Conditions[number] => ({
  field,
  operator: 'eq',
  sourceValue,
})
