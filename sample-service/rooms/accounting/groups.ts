/*
 * Gathers rows that agree in the chosen fields into lists, kept in the order in which each
 * combination first appeared, and compares rows by year and month.
 */
import type { Row } from '../../query.ts'

/** The rows that share these fields. */
export const groupsOf = (rows: Row[], ...fields: string[]) => {
  const groups = new Map<string, Row[]>()
  for (const row of rows) {
    const key = JSON.stringify(fields.map((field) => row[field]))
    const group = groups.get(key) ?? []
    group.push(row)
    groups.set(key, group)
  }
  return [...groups.values()]
}

const monthNumber = ({ year, month }: Row) => Number(year) * 12 + Number(month)
export const byMonth = (one: Row, other: Row) => monthNumber(one) - monthNumber(other)
