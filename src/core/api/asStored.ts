import type { DataRecord } from '../types'
import { isRecord } from '../values'
import { LostAnswer } from './LostAnswer'

/**
 * The record as the service has stored it. An update may be answered without it: then what was sent is stored, under the
 * key that it had. Which record a creation has made, only the answer can say.
 */
export function asStored(answer: unknown, sent: DataRecord, keyName: string): DataRecord {
  if (isRecord(answer) && answer[keyName]) return answer
  if (sent[keyName]) return { ...sent, customFieldContent: undefined }
  throw new LostAnswer('The service has not said how it is stored.')
}
