import type { Component } from 'vue'
import { componentNamed } from '../../core/registry'
import type { SchemaProperty } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import ButtonChoice from '../../inputs/ButtonChoice.vue'
import { formInputs } from '../../inputs/formInputs'
import InputDate from '../../inputs/InputDate.vue'
import InputDuration from '../../inputs/InputDuration.vue'
import InputDropDown from '../../inputs/InputDropDown.vue'
import InputText from '../../inputs/InputText.vue'
import { yearOptions } from '../../inputs/years'
import { inputTypeOf, type FilterOperator } from './filterOperators'

export interface ValueControl {
  control: Component
  binding: DataRecord
}

const months = Array.from({ length: 12 }, (_, index) => ({
  label: new Date(2024, index).toLocaleString('en-US', { month: 'long' }),
  value: index + 1,
}))

/** A search finds a year sooner than a thumb. */
const choiceOf = (title: string, data: DataRecord[]): ValueControl => ({
  control: InputDropDown,
  binding: { title, placeholder: title, data, valueName: 'value', displayValueName: 'label' },
})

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
  if (operator.entry === 'month') return choiceOf('Month', months)
  if (operator.entry === 'year') return choiceOf('Year', yearOptions(new Date().getFullYear() + 1))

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
