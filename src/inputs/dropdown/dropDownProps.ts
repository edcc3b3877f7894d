import type { InputResource, ValidationRule } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import type { InputProps } from '../../core/plugs'

export type OptionValue = number | string

/** What an option gives to the record; a list where several can be chosen. 0 stands for nothing chosen. */
export type DropDownValue = OptionValue | OptionValue[] | null

export interface DropDownProps extends InputProps {
  placeholder?: string
  /** Where the options come from, unless `data` holds them. */
  resource?: InputResource
  data?: DataRecord[]
  /** The fields of an option that are its value and its label, for `data` without a resource. */
  valueName?: string
  displayValueName?: string

  /** The record that the field belongs to. The chosen option is kept in it, beside its id. */
  item?: DataRecord
  relatedItem?: DataRecord | null
  /** The field's name in the record. */
  field?: string
  /** The record's kind, as "WorkRequest". */
  entity?: string
  /** In "Settings" the record gets the value alone. */
  formType?: string

  multiple?: boolean
  clearable?: boolean
  required?: boolean
  validationRules?: ValidationRule[] | null
  /** Opens with the first list of options. */
  openImmediately?: boolean
  /** The host answers what is searched for, by handing over other options. */
  useCustomQueryHandler?: boolean
  /** The host has found more than it hands over. */
  isCutOff?: boolean
  /** The host is still looking. */
  searching?: boolean

  /** A locked field reads the chosen record alone, unless `populate` asks for all options. */
  populate?: boolean
  fetchSelectedValue?: boolean
  /** Finds the chosen record through the list, where the service has no read by id. */
  alternateValueFetch?: boolean
}
