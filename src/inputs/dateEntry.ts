import { computed, inject, ref, watch, type Ref } from 'vue'
import { formKey } from '../core/contexts'
import { readDate } from '../core/dates'
import type { DataValue } from '../core/types'

/** The date that a record's value names; none for what the service writes in place of a date, in the year 1. */
export function dateOf(value: DataValue) {
  if (value == null || value === '' || value === '1/1/0001') return undefined
  const date = readDate(value)
  return date.getFullYear() > 1 ? date : undefined
}

/**
 * The text in a native date field. A new record takes its dates in the form in which the field writes them. A stored one
 * changes only by hand: merely shown elsewhere, its days would move with the time zone.
 */
export function useDateEntry<Value>(
  model: Ref<Value>,
  write: (value: Value, isNew: boolean) => string,
  read: (text: string) => Value,
) {
  const form = inject(formKey, undefined)
  const text = ref('')
  let own = model.value

  function enter(typed: string) {
    text.value = typed
    own = read(typed)
    model.value = own
  }

  function follow(value: Value) {
    own = value
    text.value = write(value, form?.isNew ?? false)
    if (form?.isNew) enter(text.value)
  }

  follow(model.value)
  // What was typed stays as it is: a year comes digit by digit, and the first makes a date of long ago.
  watch(model, (value) => value !== own && follow(value))

  return computed({ get: () => text.value, set: enter })
}
