import type { Call } from '../../call.ts'
import type { Row } from '../../query.ts'

export const standsAt = (record: Row, disposition: string, { fleet: { records } }: Call) =>
  records.find('Disposition', record.dispositionId)?.dispositionName === disposition

/** Whoever says that work is done need not say when, and what is taken up again is not done any more. */
export const noteCompletion = (record: Row, before: Row, field: string, call: Call) => {
  if (standsAt(record, 'Completed', call)) record[field] ??= call.clock.now.toISOString()
  else if (standsAt(before, 'Completed', call)) record[field] = null
}
