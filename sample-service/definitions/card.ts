import { isBarcode } from './dataTypes.ts'
import { expandsFor } from './describe.ts'
import { type Condition, kebab, type Kind, kindNamed, lowerFirst, type Role, spaced } from './kind.ts'
import { type Related, relationship, rowLines, titleOf } from './related.ts'

/** One screen of the client. Cards with a section stand in the menu. */
export interface Card {
  name: string
  title: string
  for: Role[]
  section?: 'operations' | 'admin' | 'analytics'
  icon?: string
  /** Among the favourites of a person who has not chosen any. */
  favorite?: boolean
  /** Drawn up from all kinds, as a screen also shows fields of related records. */
  view: (kinds: Kind[]) => object
  /** Several views side by side; the first is `view`. */
  container?: (kinds: Kind[]) => object
}

const dataOf = (kind: Kind, kinds: Kind[], operation: object = {}) => ({
  service: kind.area,
  resource: kind.resource.toLowerCase(),
  operation: { ...operation, expands: expandsFor(kind, kinds) },
})

interface ListCard extends Omit<Card, 'view'> {
  /** The kind of record that it lists. */
  lists: string
  /** The card that a row opens, if not that of its kind. */
  details?: string
  /** The lines of one row, each with its fields; the first line is the title. Left out, a row shows the record's name. */
  rows?: string[][]
  orderBy: string
  dir?: 'asc' | 'desc'
  where?: Condition[]
  canAdd?: boolean
}

export const detailsName = (kind: string) => `${kebab(kind)}-details`

export const listCard = ({
  lists,
  details,
  rows,
  orderBy,
  dir = 'asc',
  where = [],
  canAdd = true,
  ...card
}: ListCard): Card => ({
  section: 'operations',
  ...card,
  view: (kinds) => {
    const kind = kindNamed(lists, kinds)
    return {
      name: 'ContentList',
      title: card.title,
      type: 'LIST',
      schema: kebab(lists),
      data: dataOf(kind, kinds, { filter: { logic: 'and', filters: where }, orderBy: [{ field: orderBy, dir }] }),
      details: { view: details ?? detailsName(lists) },
      barcode: { enabled: Object.values(kind.customFields).some(isBarcode), filterField: kind.key },
      mobile: rows && {
        list: { rows: rowLines(rows) },
        showColoredDisposition: 'dispositionId' in kind.fields,
        canAdd,
      },
    }
  },
})

interface DetailsCard extends Omit<Card, 'view' | 'title' | 'name'> {
  name?: string
  title?: string
  /** The kind of record that it shows. */
  shows: string
  /** Its dispositions that show as steps above the form. */
  steps?: string[]
  related?: Related[]
  /** Further members of the view: blocks, commands, what makes it old. */
  more?: object
}

/** Says how far a record has come in its workflow. */
const stepper = (shows: string, steps: string[]) => ({
  name: 'DispositionStepper',
  title: 'Progress',
  position: 'top',
  showTitle: false,
  schema: kebab(shows),
  dispositions: steps.map((dispositionName) => ({ dispositionName })),
})

export const detailsCard = ({ shows, steps, related = [], more, ...card }: DetailsCard): Card => ({
  name: detailsName(shows),
  title: spaced(shows),
  ...card,
  view: (kinds) => {
    const kind = kindNamed(shows, kinds)
    return {
      name: 'ContentDetails',
      title: kind.title,
      type: 'DETAIL',
      schema: kebab(shows),
      data: dataOf(kind, kinds),
      canRemove: 'delete' in kind.may,
      views: [
        ...(steps ? [stepper(shows, steps)] : []),
        ...related
          .filter(({ isBlock }) => isBlock)
          .map((one) => ({
            name: 'relationship',
            title: titleOf(one),
            visible: one.for && { permissions: [one.for] },
            relationship: relationship(one, kinds),
          })),
      ],
      relationships: Object.fromEntries(
        related.filter(({ isBlock }) => !isBlock).map((one) => [lowerFirst(one.lists), relationship(one, kinds)]),
      ),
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
