import { valueText } from '../../core/filters'
import { inTime } from '../../core/inTime'
import { NamedFailure, Warning } from '../../core/messages'
import type { Schema } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import { isRecord } from '../../core/values'
import { optionText } from '../../inputs/dropdown/option'
import { isSame, typedChanges } from './typedChanges'

interface Edited {
  /** Names the fields. */
  schema: () => Schema | undefined
  /** The record as it was read or stored last. */
  known: () => DataRecord
  /** What the person has changed since. */
  typed: () => DataRecord
}

const isGone = (failure: unknown) => isRecord(failure) && failure.status === 404

/**
 * The service takes a stored record as a whole: sent as it was read once, it would undo what others have changed since.
 * Whoever saves one reads it anew first, and lays what the person has changed over that.
 */
export function createOthersChanges({ schema, known, typed }: Edited) {
  /** The fields that the person has changed, too, each with the record that others have made of it. */
  const contested = new Map<string, DataRecord>()
  /** The person has heard that nobody knows what is stored. */
  let isWarned = false

  /** Whether others have changed anything, before their record takes the place of the known one. */
  function notice(stored: DataRecord) {
    const theirs = typedChanges(stored, known())
    // What stands in no field is not the person's: views and the service work it out.
    const both = Object.keys(typed()).filter((name) => name in theirs && schema()?.properties[name]?.title)
    for (const name of both) contested.set(name, stored)
    return Object.keys(theirs).length > 0
  }

  function textOf(name: string, stored: DataRecord): string {
    const { resource, ...property } = schema()?.properties[name] ?? {}
    const chosen = stored[name.replace(/Id$/, '')]
    if (isRecord(chosen)) return optionText(chosen, resource, resource?.text)
    // A key says nothing to people.
    return name.endsWith('Id') || Array.isArray(chosen) ? '' : String(valueText(chosen, property) ?? '')
  }

  function describe([name, stored]: [string, DataRecord]) {
    const { title } = schema()?.properties[name] ?? {}
    const text = textOf(name, stored)
    return text ? `${title} (now “${text}”)` : title
  }

  /**
   * Resolves once the record can be sent. Rejects when that would cost somebody what they have written, or may do so: the
   * next save goes through.
   */
  async function takeOver(readAnew: () => Promise<unknown>) {
    try {
      await inTime(readAnew())
      isWarned = false
    } catch (failure) {
      if (isGone(failure)) throw failure
      isWarned = !isWarned
      if (isWarned)
        throw new NamedFailure('Others may have changed this meanwhile. Save again to store yours:', failure)
    }
    const mine = typed()
    const lost = [...contested].filter(([name, stored]) => name in mine && !isSame(mine[name], stored[name]))
    contested.clear()
    if (lost.length === 0) return
    throw new Warning(
      `Others have changed this meanwhile: ${lost.map(describe).join(', ')}. Save again to store yours.`,
    )
  }

  return { notice, takeOver }
}
