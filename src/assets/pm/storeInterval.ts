import { ApiService } from '../../core/api/ApiService'
import { constants } from '../../core/constants'
import { Warning } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import { deepCopy } from '../../core/values'
import { recordField, TYPE_EDITED } from './intervalTypes'

const { Types, TypePrimaryKeys } = constants.Maintenance.PM.Interval

/**
 * Stores an interval together with the record of its type, which is created if it has no key. Resolves with both, though
 * the answer may lack the type.
 */
export async function storeInterval(interval: DataRecord) {
  const type = Types.find((one) => interval[recordField(one)])
  if (!type) throw new Warning('The type of this Interval has not been loaded yet. Please save again once it shows.')

  const body = deepCopy(interval)
  const typeRecord = body[recordField(type)]
  const key = TypePrimaryKeys[type]
  body[key] ||= 0
  Object.assign(typeRecord, { [key]: body[key], pmIntervalId: body.pmIntervalId })
  for (const name of ['editMetadata', 'pmIntervalGroup', TYPE_EDITED]) delete body[name]
  for (const name of ['editMetadata', 'measure']) delete typeRecord[name]

  const { data: stored } = interval.pmIntervalId
    ? await ApiService.put<DataRecord>('/maintenance/pmintervals/updatewithintervaltype', body)
    : await ApiService.post<DataRecord>('/maintenance/pmintervals/createwithintervaltype', body)
  return (
    stored && { ...stored, [recordField(type)]: stored[recordField(type)] ?? { ...typeRecord, [key]: stored[key] } }
  )
}
