/*
 * Puts the maintenance codes on one admin card with a table for each sort of code, and adds a card
 * to edit each. Both come from the same array: listOf turns an entry into a list of its configs,
 * and the feature turns it into a details card named after the same config. An entry added to the
 * array therefore gets both.
 */
import { type Card, listCard, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { type Kind, lowerFirst, managers } from '../../definitions/kind.ts'
import { detailsName } from '../../definitions/related.ts'

/**
 * The code is the name of a kind, and `${code}Config` has to exist as a kind, too, since that is
 * what the table lists.
 */
interface Table {
  title: string
  code: string
  /** The component that edits one, if it is not named after the code. */
  editor?: string
  /** The fields that a row shows: those of its title, and what stands below. */
  rows?: string[][]
}

const byName = [['code', 'name']]
/**
 * The details card takes its title from here in the singular: 'Priorities' becomes 'Priority',
 * 'Failure Codes' becomes 'Failure Code', and 'Work Accomplished' stays as it is.
 */
const tables: Table[] = [
  { title: 'System Codes', code: 'SystemCode' },
  { title: 'Assembly Codes', code: 'AssemblyCode', rows: [['code', 'description'], ['systemCode.description']] },
  {
    title: 'Component Codes',
    code: 'ComponentCode',
    rows: [
      ['code', 'description'],
      ['assemblyCode.description', 'assemblyCode.systemCode.description'],
    ],
  },
  { title: 'Work Reasons', code: 'WorkReason', rows: [...byName, ['repairType']] },
  { title: 'Complaints', code: 'Complaint' },
  { title: 'Failure Codes', code: 'FailureCode', rows: byName },
  {
    title: 'Position Codes',
    code: 'AssetPositionCode',
    editor: 'PositionCode',
    rows: [['code2D', 'description'], ['code4DAlpha']],
  },
  { title: 'Priorities', code: 'Priority', rows: [['priorityName']] },
  { title: 'Work Accomplished', code: 'WorkAccomplishedCode', rows: byName },
]

const listOf = ({ title, code, rows = [['code', 'description']] }: Table) => {
  // Rows list configs, so each field is reached through the code: 'priorityName' of Priority
  // becomes 'priority.priorityName'. The very first field also sorts the table, so rows must not
  // be empty or begin with an empty row.
  const fields = rows.map((row) => row.map((field) => `${lowerFirst(code)}.${field}`))
  return listCard({
    name: '',
    title,
    for: managers,
    lists: `${code}Config`,
    rows: [...fields, ['disposition.dispositionName']],
    orderBy: fields[0][0],
  })
}

const card: Card = {
  name: 'vmrs-codes',
  title: 'Code Tables',
  for: managers,
  section: 'admin',
  icon: 'code_tables',
  // Only the view of each list is used, nested in this one; the lists are not cards of the
  // feature.
  view: (kinds: Kind[]) => ({
    name: 'CodeTables',
    title: 'Code Tables',
    type: 'NONE',
    tables: tables.map((table) => ({ title: table.title, view: listOf(table).view(kinds) })),
  }),
}

/** The codes for maintenance, as the fleet keeps them. */
export const codeTables: Feature = {
  cards: [
    card,
    ...tables.map(({ code, editor = code, title }) =>
      plainCard(detailsName(`${code}Config`), title.replace(/ies$/, 'y').replace(/s$/, ''), editor, { for: managers }),
    ),
  ],
}
