import { isBarcode } from './dataTypes.ts'
import { expandsFor, schemaOf } from './describe.ts'
import { type Condition, everyone, type Kind, kindNamed, type Role, spaced } from './kind.ts'
import { detailsName, type Related, relationship, requireFields, rowLines, titleOf } from './related.ts'

/** One screen of the client. Cards with a section stand in the menu. */
export interface Card {
  name: string
  title: string
  for: Role[]
  section?: 'operations' | 'admin' | 'analytics'
  icon?: string
  /** Among the favourites of a person who has not chosen any. */
  favorite?: boolean
  /** The kind of record whose form it holds. */
  shows?: string
  /** Drawn up from all kinds, as a screen also shows fields of related records. */
  view: (kinds: Kind[]) => object
  /** Several views side by side; the first is `view`. */
  container?: (kinds: Kind[]) => object
}

/** The names of the cards that open for people in this role. */
export const cardsFor = (role: Role, cards: Card[]) =>
  cards.filter((card) => card.for.includes(role)).map(({ name }) => name)

/** A screen that needs no description beyond its name. */
export const plainCard = (name: string, title: string, component: string, more: Partial<Card> = {}): Card => ({
  name,
  title,
  for: everyone,
  view: () => ({ name: component, title, type: 'NONE' }),
  ...more,
})

interface Operation {
  /** Relations that come along beside those that the fields need. */
  expands?: string[]
  [member: string]: unknown
}

const dataOf = (kind: Kind, kinds: Kind[], { expands = [], ...operation }: Operation) => ({
  service: kind.area,
  resource: kind.resource.toLowerCase(),
  operation: { ...operation, expands: [...expandsFor(kind, kinds), ...expands.map((name) => ({ name }))] },
})

/** What can be done with a row of a list. */
interface RowAction {
  /** The component that does it. */
  action: string
  icon?: string
  /** The field of the row with the key of the record that it is about, if not the row's own. */
  entityId?: string
}

interface ListCard extends Omit<Card, 'view'> {
  /** The kind of record that it lists. */
  lists: string
  /** The kind that people add and open there, where what it lists are the figures of such records. */
  of?: string
  /** The card that a row opens, if not that of its kind. */
  details?: string
  /** The field of a row with the key of the record that opens, if not the row's own. */
  key?: string
  /** The lines of one row, each with its fields; the first line is the title. Left out, a row shows the record's name. */
  rows?: string[][]
  orderBy: string
  dir?: 'asc' | 'desc'
  where?: Condition[]
  actions?: RowAction[]
  canAdd?: boolean
  showExport?: boolean
}

export const listCard = ({
  lists,
  of,
  details,
  key,
  rows,
  orderBy,
  dir = 'asc',
  where = [],
  actions,
  canAdd = true,
  showExport,
  ...card
}: ListCard): Card => ({
  section: 'operations',
  ...card,
  view: (kinds) => {
    const kind = kindNamed(lists, kinds)
    requireFields(kind, kinds, rows, [orderBy])
    return {
      name: 'ContentList',
      title: card.title,
      type: 'LIST',
      schema: of ? { ...schemaOf(kind, kinds), entity: of, entityName: `Vantrel.${of}` } : kind.schema,
      data: dataOf(kind, kinds, { filter: { logic: 'and', filters: where }, orderBy: [{ field: orderBy, dir }] }),
      details: { view: details ?? detailsName(of ?? lists), key },
      showExport,
      barcode: { enabled: Object.values(kind.customFields).some(isBarcode), filterField: kind.key },
      mobile: (rows || actions) && {
        list: rows && { rows: rowLines(rows) },
        actions,
        showColoredDisposition: 'dispositionId' in kind.fields,
        canAdd,
      },
    }
  },
})

/** A component of the client, with whatever it reads besides. */
interface Component {
  name: string
  [member: string]: unknown
}

/** Drawn up from all kinds where it shows records of others. */
type Block = Component | ((kinds: Kind[]) => Component)

interface DetailsCard extends Omit<Card, 'view' | 'title' | 'name'> {
  name?: string
  title?: string
  /** The kind of record that it shows. */
  shows: string
  /** Its dispositions that show as steps above the form. */
  steps?: string[]
  /** Shows these of its fields alone. */
  fields?: string[]
  related?: Related[]
  /** What people come for: it stands above the form. */
  first?: Block[]
  /** What else shows below it. */
  blocks?: Block[]
  commands?: Component[]
  /** Relations that come along though no field shows them, as "Disposition.Status". */
  expands?: string[]
  /** Further members of the view, as what makes it old. */
  more?: object
}

/** The schema's name; or a part of the schema, for a card that shows only some of the fields. */
const formOf = (kind: Kind, kinds: Kind[], fields?: string[]) => {
  if (!fields) return kind.schema
  const { properties, ...schema } = schemaOf(kind, kinds)
  return { ...schema, properties: Object.fromEntries(fields.map((name) => [name, properties[name]])) }
}

const drawn = (block: Block, kinds: Kind[]) => (typeof block === 'function' ? block(kinds) : block)

/** Says how far a record has come in its workflow. */
const stepper = ({ schema }: Kind, steps: string[]) => ({
  name: 'DispositionStepper',
  title: 'Progress',
  position: 'top',
  showTitle: false,
  schema,
  dispositions: steps.map((dispositionName) => ({ dispositionName })),
})

export const detailsCard = ({
  shows,
  steps,
  fields,
  related = [],
  first = [],
  blocks = [],
  commands,
  expands,
  more,
  ...card
}: DetailsCard): Card => ({
  name: detailsName(shows),
  title: spaced(shows),
  shows,
  ...card,
  view: (kinds) => {
    const kind = kindNamed(shows, kinds)
    return {
      name: 'ContentDetails',
      title: kind.title,
      type: 'DETAIL',
      schema: formOf(kind, kinds, fields),
      data: dataOf(kind, kinds, { expands }),
      canRemove: 'delete' in kind.may,
      views: [
        ...(steps ? [stepper(kind, steps)] : []),
        ...first.map((block) => ({ ...drawn(block, kinds), position: 'top' })),
        ...blocks.map((block) => drawn(block, kinds)),
      ],
      relationships: Object.fromEntries(related.map((one) => [titleOf(one), relationship(one, kinds)])),
      commands,
      ...more,
    }
  },
})

/** The first view fills the card. */
export const cardDefinition = ({ name, title, view, container }: Card, kinds: Kind[]) => {
  if (container) return { name, title, container: container(kinds) }
  const size = { width: '100%', height: '100%' }
  const column = { column: '1', ...size, view: view(kinds) }
  return { name, title, container: { rows: [{ row: '1', height: '100%', columns: [column] }] } }
}
