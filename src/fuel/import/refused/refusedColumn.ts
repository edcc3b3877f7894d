/*
 * Builds the columns of refused rows in two steps: a kind of column settles the control, its
 * settings and the text of a locked cell, and a call with field, title and width completes it.
 * Cells reach their grid through `refusedGridKey`, which gives them the columns, the test for open
 * cells and the way to enter a value.
 */
import type { Component, InjectionKey } from 'vue'
import { currency, date, dateTime } from '../../../core/formats'
import type { InputResource } from '../../../core/schema'
import type { DataRecord, DataValue } from '../../../core/types'
import InputButtonGroup from '../../../inputs/InputButtonGroup.vue'
import InputCurrency from '../../../inputs/InputCurrency.vue'
import InputDate from '../../../inputs/InputDate.vue'
import InputDateTime from '../../../inputs/InputDateTime.vue'
import InputDropDown from '../../../inputs/InputDropDown.vue'
import InputNumber from '../../../inputs/InputNumber.vue'
import InputText from '../../../inputs/InputText.vue'

/** A column of refused rows, with the control that corrects what it shows. */
export interface RefusedColumn {
  field: string
  title: string
  width: number
  control?: Component
  /** What the control is told besides. */
  more?: DataRecord
  /** What a locked cell says. */
  text: (value: DataValue) => string
}

type MakeColumn = (field: string, title: string, width: number) => RefusedColumn

/**
 * By default null and undefined read as an empty text, while 0 and false still show as "0" and
 * "false".
 */
const column =
  (control: Component, text: RefusedColumn['text'] = (value) => String(value ?? ''), more?: DataRecord): MakeColumn =>
  (field, title, width) => ({ field, title, width, control, text, more })

export const textColumn = column(InputText)
export const numberColumn = column(InputNumber, undefined, { format: 'n' })
/**
 * A text that is no number, such as "abc", is shown as it came, so the person sees what was
 * refused.
 */
export const moneyColumn = column(InputCurrency, (value) => (Number.isNaN(Number(value)) ? value : currency(value)))
export const dayColumn = column(InputDate, date)
export const timeColumn = column(InputDateTime, dateTime)
/**
 * Anything falsy reads as `no` in a locked cell, a missing value included.
 */
export const choiceColumn = (yes: string, no: string) =>
  column(InputButtonGroup, (value) => (value ? yes : no), {
    data: [
      { label: yes, value: true },
      { label: no, value: false },
    ],
  })
/**
 * Leaves the text to the default, which is the stored value itself and not the label of the
 * choice.
 */
export const lookUpColumn = (resource: InputResource) =>
  column(InputDropDown, undefined, { resource, clearable: false, alternateValueFetch: true })

/**
 * Compares the control itself, so each column made with `InputDropDown` counts, whatever its
 * resource.
 */
export const isLookUp = ({ control }: RefusedColumn) => control === InputDropDown

/** What the cells of a grid with refused rows go by. */
interface RefusedGrid {
  /**
   * Undefined for a field that has no column, which callers have to expect.
   */
  column: (field: string) => RefusedColumn | undefined
  /** Whether this may be what was wrong. */
  isOpen: (row: DataRecord, field: string) => boolean
  enter: (row: DataRecord, field: string, value: DataValue) => void
}
export const refusedGridKey: InjectionKey<RefusedGrid> = Symbol('refused rows')
