import { valueText } from '../../core/formats'
import { createLastLook } from '../../core/lastLook'
import { Warning } from '../../core/messages'
import type { Schema } from '../../core/schema'
import type { DataRecord, DataValue } from '../../core/types'
import { isRecord } from '../../core/values'
import { dispositionOf } from '../../core/workflowSteps'
import { optionText } from '../../inputs/dropdown/option'
import { changedFields, isSame } from './typedChanges'

interface Edited {
  /** Names the fields. */
  schema: () => Schema | undefined
  /** The record as it was read or stored last. */
  known: () => DataRecord
  /** What the person has changed since. */
  typed: () => DataRecord
}

/** Refuses a command once, so that nobody's work goes unseen. */
export const changedByOthers = (news: unknown[], next = 'Save again to store yours') =>
  new Warning(`Others have changed this meanwhile: ${news.join(', ')}. ${next}.`)

/**
 * The service takes a stored record as a whole: sent as it was read once, it would undo what others have changed since.
 * Whoever saves one reads it anew first, and lays what the person has changed over that.
 */
export function createOthersChanges({ schema, known, typed }: Edited) {
  /** What others have made of fields that the person has changed, too. */
  const contested = new Map<string, DataValue>()
  /** Fields whose last change by others was news to a command, which has said it. */
  const told = new Set<string>()
  const look = createLastLook('Save again to store yours')

  /** Whether others have changed anything, before their record takes the place of the known one. */
  function notice(stored: DataRecord) {
    const theirs = changedFields(stored, known())
    const mine = changedFields(typed(), known())
    // What stands in no field is not the person's: views and the service work it out.
    for (const [name, value] of theirs) {
      told.delete(name)
      if (mine.has(name) && titleOf(name)) contested.set(name, value)
    }
    return theirs.size > 0
  }

  /** A field inside another may have no title of its own. */
  function titleOf(name: string) {
    const { properties = {} } = schema() ?? {}
    return (properties[name] ?? properties[name.split('.')[0]])?.title
  }

  /** What others have made of the field, in words: by then, theirs is the known record. */
  function newText(name: string, value: DataValue): string {
    const { entity = '', properties } = schema() ?? {}
    const { resource, ...property } = properties?.[name] ?? {}
    if (property.inputType === 'InputState') return dispositionOf(entity, known()).dispositionName ?? ''
    const chosen = known()[name.replace(/Id$/, '')]
    const isKey = name.endsWith('Id') || (resource && typeof value === 'number')
    if (isKey) return isRecord(chosen) ? optionText(chosen, resource, resource?.text) : ''
    return typeof value === 'object' && !(value instanceof Date) ? '' : String(valueText(value, property) ?? '')
  }

  function describe([name, value]: [string, DataValue]) {
    const title = titleOf(name)
    const text = newText(name, value)
    return text ? `${title} (now “${text}”)` : title
  }

  /** What others have changed since the record was like `before`, by its fields, for a command that says it now. */
  function changesSince(before: DataRecord) {
    const news = [...changedFields(known(), before)].filter(([name]) => titleOf(name))
    for (const [name] of news) told.add(name)
    return news.map(describe)
  }

  /**
   * Resolves once the record can be sent. Rejects when that would cost somebody what they have written, or may do so: the
   * next save goes through.
   */
  async function takeOver(readAnew: () => Promise<unknown>) {
    await look(readAnew)
    const mine = changedFields(typed(), known())
    const lost = [...contested].filter(
      ([name, value]) => !told.has(name) && mine.has(name) && !isSame(mine.get(name), value),
    )
    contested.clear()
    if (lost.length === 0) return
    throw changedByOthers(lost.map(describe))
  }

  return { notice, changesSince, hasTold: (name: string) => told.has(name), takeOver }
}
