import type { Call } from '../../call.ts'
import { disposition, type Field, kind, lookUp, lowerFirst, spaced, text } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'

export const inUse = { Active: 'Active', Inactive: 'Inactive' }

export const code = { code: text('Code', { required: true }) }
export const described = { ...code, description: text('Description', { required: true }) }
export const named = { ...code, name: text('Name', { required: true }) }

interface Config {
  /** The fields of the code that lists show, by their names. */
  shows?: Record<string, string>
  fields?: Record<string, Field>
}

/** Says whether this fleet uses a code. */
export const configOf = (
  code: string,
  entityId: number,
  { shows = { code: 'Code', description: 'Description' }, fields }: Config = {},
) => {
  const name = lowerFirst(code)
  const path = (field: string) => `${name}.${field}`
  return kind(`${code}Config`, 'maintenance', `${name}Configs`, {
    entityId,
    shownBy: Object.keys(shows)
      .filter((field) => !field.includes('.'))
      .map(path),
    dispositions: inUse,
    fields: {
      [`${name}Id`]: lookUp(spaced(code), code, { required: true }),
      dispositionId: disposition(),
      ...fields,
    },
    columns: Object.fromEntries(Object.entries(shows).map(([field, title]) => [path(field), text(title)])),
  })
}

/** Adds a code, and whether this fleet uses it. */
export const addCode = (records: Records, name: string, fields: object, state: keyof typeof inUse = 'Active') => {
  const { key, dispositions } = records.kindNamed(name)
  const own = dispositions.Active && { dispositionId: dispositionId(records, name, 'Active') }
  const added = records.add(name, { ...fields, ...own })
  const config = `${name}Config`
  records.add(config, { [key]: added[key], dispositionId: dispositionId(records, config, state) })
  return added
}

/** What people choose from: without the codes that this fleet doesn't use. Records that have one of those keep it. */
export const offerInUse = (name: string) => (call: Call) => {
  const { records } = call.fleet
  const { key } = records.kindNamed(name)
  const inactive = dispositionId(records, `${name}Config`, 'Inactive')
  const unused = records.all(`${name}Config`).filter((config) => config.dispositionId === inactive)
  const keys = new Set(unused.map((config) => config[key]))
  return list(
    name,
    call,
    records.all(name).filter((code) => !keys.has(code[key])),
  )
}
