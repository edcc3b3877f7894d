import { valueText } from '../../core/filters'
import { inTime } from '../../core/inTime'
import { NamedFailure, Warning } from '../../core/messages'
import type { Schema } from '../../core/schema'
import { useAuth } from '../../core/stores/auth'
import type { DataRecord, DataValue } from '../../core/types'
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
  /** What others have made of fields that the person has changed, too. */
  const contested = new Map<string, DataValue>()
  /** The person has heard that nobody knows what is stored. */
  let isWarned = false

  /** Whether others have changed anything, before their record takes the place of the known one. */
  function notice(stored: DataRecord) {
    const theirs = typedChanges(stored, known())
    // What stands in no field is not the person's: views and the service work it out.
    const both = Object.keys(typed()).filter((name) => name in theirs && schema()?.properties[name]?.title)
    for (const name of both) contested.set(name, stored[name])
    return Object.keys(theirs).length > 0
  }

  /** What others have made of the field, in words: by then, theirs is the known record. */
  function newText(name: string, value: DataValue): string {
    const { resource, ...property } = schema()?.properties[name] ?? {}
    const chosen = known()[name.replace(/Id$/, '')]
    if (name.endsWith('Id')) return isRecord(chosen) ? optionText(chosen, resource, resource?.text) : ''
    return typeof value === 'object' && !(value instanceof Date) ? '' : String(valueText(value, property) ?? '')
  }

  function describe([name, value]: [string, DataValue]) {
    const title = schema()?.properties[name]?.title
    const text = newText(name, value)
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
      // Neither can be saved again, nor by whoever has to sign in first.
      if (isGone(failure) || useAuth().hasExpired) throw failure
      isWarned = !isWarned
      if (isWarned)
        throw new NamedFailure('Others may have changed this meanwhile. Save again to store yours:', failure)
    }
    const mine = typed()
    const lost = [...contested].filter(([name, value]) => name in mine && !isSame(mine[name], value))
    contested.clear()
    if (lost.length === 0) return
    throw new Warning(
      `Others have changed this meanwhile: ${lost.map(describe).join(', ')}. Save again to store yours.`,
    )
  }

  return { notice, takeOver }
}
