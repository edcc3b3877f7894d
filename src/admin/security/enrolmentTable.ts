import type { InjectionKey } from 'vue'
import type { DataRecord } from '../../core/types'

/** For the commands in the rows of a table of enrolments. */
export interface EnrolmentCommands {
  nameOf: (enrolment: DataRecord) => string
  /** Shows who, or which group, the row is about. Missing where the person may not see that. */
  readonly open?: (enrolment: DataRecord) => unknown
  /** Missing where the person may not change who is enrolled. */
  readonly end?: (enrolment: DataRecord) => Promise<unknown>
}

export const enrolmentCommandsKey: InjectionKey<EnrolmentCommands> = Symbol('enrolment commands')
