import type { Component } from 'vue'
import { componentNamed } from '../../core/registry'
import type { SchemaProperty } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import ButtonChoice from '../../inputs/ButtonChoice.vue'
import { formInputs } from '../../inputs/formInputs'
import InputDate from '../../inputs/InputDate.vue'
import InputDuration from '../../inputs/InputDuration.vue'
import InputMonth from '../../inputs/InputMonth.vue'
import InputText from '../../inputs/InputText.vue'
import InputYearPlusOne from '../../inputs/InputYearPlusOne.vue'
import { inputTypeOf, type FilterOperator } from './filterOperators'

export interface ValueControl {
  control: Component
  binding: DataRecord
}

const yesOrNo = [
  { label: 'Yes', value: true },
  { label: 'No', value: false },
]

/** By hour and minute, hardly any record would equal what is entered. */
const comparesDays = ({ value }: FilterOperator) => ['eq', 'neq', 'asofdate'].includes(value)

/** The control of that name, given what the schema says of its field but free to use. */
export function controlOf(name: string | undefined, property: SchemaProperty, entity?: string): ValueControl {
  const control = formInputs[name ?? ''] ?? componentNamed(name) ?? InputText
  const { inputSubType, ...members } = property
  const type = inputSubType ?? property.type
  const own = { title: 'Value', placeholder: 'Value', readonly: false, required: false, multiple: false }
  return { control, binding: { format: 'n', ...members, type, entity, ...own } }
}

/** What a value is entered with, unless it is chosen through the id of a record. */
export function valueControl(property: SchemaProperty, operator: FilterOperator, entity?: string): ValueControl {
  if (operator.entry === 'month') return { control: InputMonth, binding: { title: 'Month' } }
  if (operator.entry === 'year') return { control: InputYearPlusOne, binding: { title: 'Year' } }

  const isText = operator.entry === 'text' || !['boolean', 'date', 'number'].includes(property.type ?? '')
  if (isText) return { control: InputText, binding: { title: 'Value', placeholder: 'Value' } }

  const inputType = inputTypeOf(property)
  // A switch can't tell "no" from nothing chosen yet.
  if (inputType === 'InputBoolean') return { control: ButtonChoice, binding: { title: 'Value', options: yesOrNo } }
  if (inputType === 'InputDuration') return { control: InputDuration, binding: { title: 'Value' } }
  if (inputType === 'InputDateTime' && comparesDays(operator))
    return { control: InputDate, binding: { title: 'Value' } }
  return controlOf(inputType, property, entity)
}
