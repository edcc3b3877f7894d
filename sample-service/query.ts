import { askedFor, type Clock, compare, isNothing, operators } from './conditions.ts'
import { Refusal } from './http.ts'

export type Row = Record<string, unknown>

/** One condition, or a group of them. */
interface Filter {
  field?: string | null
  operator?: string | null
  value?: unknown
  logic?: string | null
  filters?: Filter[] | null
}
interface Sort {
  field: string
  dir?: string | null
  aggregates?: Aggregate[]
}
/** Asked for in two ways: as "Sum(cost)" under a friendly name, or as function and field. */
interface Aggregate {
  operation?: string
  fieldName?: string
  friendlyName?: string
  aggregate?: string
  field?: string | null
  column?: string
  title?: string
}
type Expand = string | { name: string; expands?: Expand | Expand[] }

export interface Query {
  page?: number
  amount?: number
  filter?: Filter
  orderBy?: Sort[]
  groupBy?: Sort[]
  expands?: Expand | Expand[]
  globalAggregates?: Aggregate[]
}

/** All values at a path: several where it leads through a list, null where it leads nowhere. */
export type ValuesAt = (row: Row, path: string) => unknown[]

export const readQuery = (operation: string | null): Query => {
  if (!operation) return {}
  try {
    // A "+" of the Base64 text arrives as a blank.
    return JSON.parse(Buffer.from(operation.replaceAll(' ', '+'), 'base64').toString()) ?? {}
  } catch {
    throw new Refusal(400, 'The query can not be read.')
  }
}

/** Related records that are asked for, each with those asked for inside it. Names are in small letters. */
export type Expansion = Map<string, Expansion>

/** Callers write paths of names, nested lists, or both; what they name twice is one record. */
export const expansionOf = (expands: Query['expands'], expansion: Expansion = new Map()) => {
  for (const expand of [expands ?? []].flat()) {
    const { name, expands: inner } = typeof expand === 'string' ? { name: expand } : expand
    let branch = expansion
    for (const step of name.toLowerCase().split('.')) {
      const next: Expansion = branch.get(step) ?? new Map()
      branch.set(step, next)
      branch = next
    }
    expansionOf(inner, branch)
  }
  return expansion
}

/** A screen may send conditions that nobody has finished: they neither let rows through nor keep them out. */
const isFinished = ({ field, filters }: Filter): boolean => Boolean(field || filters?.some(isFinished))

/** The filter as the person means it. */
export const meant = (filter: Filter, clock: Clock): Filter => ({
  ...filter,
  value: askedFor(filter.value, clock),
  filters: filter.filters?.map((one) => meant(one, clock)),
})

export const matches = (row: Row, filter: Filter, valuesAt: ValuesAt, clock: Clock): boolean => {
  const { field, operator, value, logic, filters } = filter
  if (field) {
    const holds = operators[(operator ?? 'eq').toLowerCase()]
    if (!holds) throw new Refusal(400, `The service knows no operator "${operator}".`)
    return valuesAt(row, field).some((found) => holds(found, value, clock))
  }
  const asked = filters?.filter(isFinished) ?? []
  const holds = (one: Filter) => matches(row, one, valuesAt, clock)
  return logic?.toLowerCase() === 'or' && asked.length ? asked.some(holds) : asked.every(holds)
}

export const sorted = (rows: Row[], orderBy: Sort[], valuesAt: ValuesAt, clock: Clock) => {
  // A screen may send an order without having chosen its field.
  const sorts = orderBy.filter(({ field }) => field)
  const entries = rows.map((row) => ({ row, values: sorts.map(({ field }) => valuesAt(row, field)[0]) }))
  entries.sort((one, other) => {
    for (const [index, { dir }] of sorts.entries()) {
      const difference = compare(one.values[index], other.values[index], clock)
      if (difference) return dir?.toLowerCase() === 'desc' ? -difference : difference
    }
    return 0
  })
  return entries.map(({ row }) => row)
}

const sum = (numbers: number[]) => numbers.reduce((total, one) => total + one, 0)
const functions: Record<string, (numbers: number[]) => number> = {
  sum,
  average: (numbers) => (numbers.length ? sum(numbers) / numbers.length : 0),
  min: (numbers) => numbers.reduce((least, one) => Math.min(least, one), Infinity),
  max: (numbers) => numbers.reduce((most, one) => Math.max(most, one), -Infinity),
}

export const total = (rows: Row[], aggregates: Aggregate[], valuesAt: ValuesAt) => {
  const entries = aggregates.map((aggregate): [string, number] => {
    const [, called, inside] = aggregate.operation?.match(/^(\w+)\((.*)\)$/) ?? []
    const name = (called ?? aggregate.aggregate ?? 'count').toLowerCase()
    const field = inside || aggregate.field
    const title = aggregate.friendlyName ?? aggregate.fieldName ?? aggregate.title ?? aggregate.column ?? name
    if (name === 'count' || !field) return [title, rows.length]
    const figure = functions[name]
    if (!figure) throw new Refusal(400, `The service knows no total "${name}".`)
    const numbers = rows.flatMap((row) => valuesAt(row, field)).filter((value) => !isNothing(value))
    return [title, figure(numbers.map(Number))]
  })
  return Object.fromEntries(entries)
}

/** Screens look for a field under its name with a capital letter, and for a path under its letters without points. */
const keyName = (field: string) => {
  const letters = field.replace(/[._]/g, '')
  return letters === field ? field.charAt(0).toUpperCase() + field.slice(1) : letters
}

/** One entry for each combination of the grouped fields, in the order in which the rows come. */
export const grouped = (rows: Row[], groupBy: Sort[], valuesAt: ValuesAt) => {
  const keyOf = (row: Row) =>
    Object.fromEntries(groupBy.map(({ field }) => [keyName(field), valuesAt(row, field)[0] ?? null]))
  const groups = new Map<string, Row[]>()
  for (const row of rows) {
    const key = JSON.stringify(keyOf(row))
    const group = groups.get(key) ?? []
    group.push(row)
    groups.set(key, group)
  }
  const aggregates = groupBy.flatMap((group) => group.aggregates ?? [])
  return [...groups.values()].map((items) => ({
    key: keyOf(items[0]),
    aggregates: total(items, aggregates, valuesAt),
    items,
  }))
}
