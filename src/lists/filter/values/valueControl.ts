import type { Component } from 'vue'
import { componentNamed } from '../../../core/registry'
import type { SchemaProperty } from '../../../core/schema'
import type { DataRecord } from '../../../core/types'
import ButtonChoice from '../../../inputs/ButtonChoice.vue'
import { formInputs } from '../../../inputs/formInputs'
import InputDate from '../../../inputs/InputDate.vue'
import InputDropDown from '../../../inputs/InputDropDown.vue'
import InputText from '../../../inputs/InputText.vue'
import { months } from '../../../inputs/months'
import { yearOptions } from '../../../inputs/years'
import { inputTypeOf, type FilterOperator } from '../filterOperators'
import { customValues, sourceForAnyRecord } from './recordSource'

export interface ValueControl {
  control: Component
  binding: DataRecord
}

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
  const resource = sourceForAnyRecord(property.resource)
  return { control, binding: { format: 'n', ...members, resource, type, entity, ...own } }
}

/** Texts that forms let people choose. Whoever had to write one here would hardly meet it. */
const chosenTexts = [
  'InputAllowedCharacter',
  'InputButtonGroup',
  'InputDropDown',
  'InputHoursMinutes',
  'InputRadioGroup',
  'InputTime',
]

/** What a value is entered with, unless it is chosen through the id of a record. */
export function valueControl(property: SchemaProperty, operator: FilterOperator, entity?: string): ValueControl {
  if (operator.entry === 'month') return choiceOf('Month', months)
  if (operator.entry === 'year') return choiceOf('Year', yearOptions(new Date().getFullYear() + 1))

  const text = { control: InputText, binding: { title: 'Value', placeholder: 'Value' } }
  if (operator.entry === 'text') return text

  const inputType = inputTypeOf(property)
  switch (inputType) {
    // A switch can't tell "no" from nothing chosen yet.
    case 'InputBoolean':
      return { control: ButtonChoice, binding: { title: 'Value', options: yesOrNo } }
    case 'InputCustomSpecDropDown': {
      const resource = customValues(property.customField?.customFieldId)
      return controlOf('InputDropDown', { ...property, resource }, entity)
    }
    case 'InputMultiSelect':
      return controlOf('InputDropDown', property, entity)
    case 'InputDateTime':
      return comparesDays(operator)
        ? { control: InputDate, binding: { title: 'Value' } }
        : controlOf(inputType, property, entity)
  }
  const isText = !['boolean', 'date', 'number'].includes(property.type ?? '')
  return isText && !chosenTexts.includes(inputType ?? '') ? text : controlOf(inputType, property, entity)
}
