export type Role = 'driver' | 'technician' | 'manager' | 'clerk' | 'administrator'
export const everyone: Role[] = ['driver', 'technician', 'manager', 'clerk', 'administrator']
/** Whoever keeps the fleet running. */
export const workshop: Role[] = ['technician', 'manager', 'clerk', 'administrator']
export const managers: Role[] = ['manager', 'administrator']
export type Change = 'create' | 'update' | 'delete'

export interface Field {
  title: string
  /** The control that edits it in a form. */
  input: string
  type: 'string' | 'number' | 'boolean' | 'date'
  format?: string
  /** A calendar day, kept as "2026-03-05"; other dates are instants. */
  day?: boolean
  required?: boolean
  readonly?: boolean
  /** Shown as a column of lists. */
  column?: boolean
  /** The kind of record that its id leads to. */
  to?: string
  /** Offers only records that share this field with the one in the form, or with one inside that. */
  within?: string
  /** The card that shows the chosen record. */
  opens?: string
  /** What its control reads besides: bounds, options, hints. */
  control?: Record<string, unknown>
  /** What its value must be like: rule operators by name, each with its value. */
  rules?: Record<string, unknown>
  /** What a new record of this person starts with. */
  initially?: (person: Record<string, unknown>, records: Sources) => unknown
}

export interface Condition {
  field: string
  operator: string
  value?: unknown
}
export const is = (field: string, value: unknown): Condition => ({ field, operator: 'eq', value })
export const hasStatus = (name: string) => is('disposition.status.name', name)

/** What a new record can start from. */
export interface Template {
  /** The template that it was derived from. */
  under?: string
  /** Nothing new is made from it. */
  closed?: boolean
  presets?: Record<string, unknown>
  hides?: string[]
  /** The records that come into being with one: by the name of their list, each with its presets. */
  brings?: Record<string, Record<string, unknown>[]>
}

/** The records that figures are drawn from, by the names of their kinds. */
export interface Sources {
  all: (kind: string) => Record<string, unknown>[]
  find: (kind: string, id: unknown) => Record<string, unknown> | undefined
}

/** One kind of record, said once: schema, edit metadata, entity, rights and the columns of lists follow from it. */
export interface Kind {
  name: string
  area: string
  /** In camel case, as it also names the list inside a record that it belongs to. */
  resource: string
  key: string
  title: string
  /** The name of its schema. */
  schema: string
  /** Only kinds with an id, which no other has, are entities that screens can ask for. */
  entityId?: number
  /** The fields that name a record to people. */
  shownBy: string[]
  /** What look-ups show and search of a record, if more than that. */
  offeredBy?: string[]
  /** The field that puts them in order there, if not those. */
  orderedBy?: string
  fields: Record<string, Field>
  /**
   * What the fleet has added: names, each with the description of its data type. Forms add their controls by
   * themselves; one that needs a control of its own stands among the fields as well.
   */
  customFields: Record<string, string>
  /** What can be chosen in custom fields that offer a choice, by their names. */
  choices: Record<string, string[]>
  /** Foreign keys beside the look-ups among the fields: each with the kind it leads to. */
  references: Record<string, string>
  /** What lists can also show, mostly of related records: the path of each field with its description. */
  columns: Record<string, Field>
  /** The dispositions of its workflow, each with its status. */
  dispositions: Record<string, string>
  /** Who may change such records, beside administrators. */
  may: Partial<Record<Change, Role[]>>
  /** Who may look up such records. Everybody sees the names of those that a form shows. */
  readers: Role[]
  /** How lists show a record to this person: nothing for records that are kept from them. */
  shownTo: (row: Record<string, unknown>, personId: number) => Record<string, unknown> | undefined
  /**
   * For records that belong to somebody: whether it is this person. Others change them only with a right of their own.
   * Those that belong to nobody say nothing.
   */
  isOwn?: (row: Record<string, unknown>, personId: number) => boolean | undefined
  templates: Record<string, Template>
  /** Its records are answered without `templateId`. */
  isNeverTemplated?: boolean
  /** The lists of records that can be filled in together with a new one, each with its kind. */
  collections: Record<string, string>
  /** Saved queries by name, each with its conditions. */
  queries: Record<string, Condition[]>
  /** Rows that nobody changes, as they follow from other records. */
  figures?: (records: Sources) => Record<string, unknown>[]
  /** The field that the service numbers by itself, what stands before the number, and the one before the first. */
  numbered?: { field: string; prefix: string; after: number }
}

export const spaced = (name: string) => name.replace(/(?<=[a-z])(?=[A-Z])/g, ' ')
export const kebab = (name: string) => spaced(name).replaceAll(' ', '-').toLowerCase()
export const lowerFirst = (name: string) => name.charAt(0).toLowerCase() + name.slice(1)
export const upperFirst = (name: string) => name.charAt(0).toUpperCase() + name.slice(1)

/** Foreign keys that are named after the kind they lead to. */
export const referTo = (...kinds: string[]) => Object.fromEntries(kinds.map((name) => [`${lowerFirst(name)}Id`, name]))

export const kind = (name: string, area: string, resource: string, more: Partial<Kind> = {}): Kind => ({
  name,
  area,
  resource,
  key: `${lowerFirst(name)}Id`,
  title: spaced(name),
  schema: kebab(name),
  shownBy: [],
  fields: {},
  customFields: {},
  choices: {},
  columns: {},
  dispositions: {},
  may: {},
  readers: everyone,
  shownTo: (row) => row,
  templates: {},
  collections: {},
  queries: {},
  ...more,
  references: { ...more.references, ...(more.entityId ? referTo('Template') : {}) },
})

export const kindNamed = (name: string, kinds: Kind[]) => {
  const kind = kinds.find((kind) => kind.name === name)
  if (!kind) throw new Error(`There is no kind of record named ${name}.`)
  return kind
}

/** The fields that a record holds itself. Forms send lists and objects only as values of custom fields. */
export const ownFields = ({ fields, customFields }: Kind) =>
  Object.entries(fields).filter(([name]) => !(name in customFields))

export const isAllowed = ({ may }: Kind, change: Change, role: Role) =>
  role === 'administrator' || Boolean(may[change]?.includes(role))

/** For records that belong to the person whose id they hold. */
export const isTheirs = ({ personId }: Record<string, unknown>, person: number) => personId === person

/** To the minute, as people write it. */
export const now = () => `${new Date().toISOString().slice(0, 16)}:00.000Z`

type More = Partial<Field>
export const field =
  (input: string, type: Field['type'], fixed: More = {}) =>
  (title: string, more: More = {}): Field => ({ title, input, type, ...fixed, ...more })

export const text = field('InputText', 'string')
export const notes = field('InputString', 'string')
export const number = field('InputNumber', 'number', { format: 'n' })
export const money = field('InputCurrency', 'number', { format: 'c2' })
/** Of one part: schemas say how many decimals the fleet has chosen. */
export const price = field('InputCurrency', 'number', { format: 'c' })
export const month = field('InputMonth', 'number', { format: 'n' })
export const yesNo = field('InputBoolean', 'boolean', { initially: () => false })
export const day = field('InputDate', 'date', { format: 'd', day: true })
export const instant = field('InputDateTime', 'date', { format: 'g' })
export const photo = field('InputPhoto', 'number')
export const disposition = () =>
  field('InputState', 'number', { to: 'Disposition', required: true, column: true })('Disposition')
export const lookUp = (title: string, to: string, more: More = {}) =>
  field('InputDropDown', 'number')(title, { to, ...more })
