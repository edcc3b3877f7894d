import { computed, inject, ref, watch, type Ref } from 'vue'
import { formKey } from '../core/contexts'
import { readDate } from '../core/dates'
import type { DataValue } from '../core/types'
import { useReadableEntry } from './useEntryFault'

/** The date that a record's value names; none for what the service writes in place of a date, in the year 1. */
export function dateOf(value: DataValue) {
  if (value == null || value === '' || value === '1/1/0001') return undefined
  const date = readDate(value)
  return date.getFullYear() > 1 ? date : undefined
}

/** What people mean by the last two digits of a year: at most 20 years from now, else the century before. */
function wholeYear(digits: number) {
  const latest = new Date().getFullYear() + 20
  return latest - ((latest - digits) % 100)
}

/** A whole date, typed with its separators. A year may be typed anew, and after a pause ("|") only a time may follow. */
const TYPED_DATE = /^(\d\d?)[-./](\d\d?)[-./]\d\d[^|]*(\|(\D*\d){1,4}\D*)?$/

const inAnyOrder = (numbers: string[]) => numbers.map(Number).sort().join()

interface DateConversions<Value> {
  /** The text in the field for a value. */
  show: (value: Value) => string
  /** The value for a text that was typed. */
  read: (text: string) => Value
  /** What a new record holds from the start, given what it came with. */
  fillIn: (value: Value) => Value
}

/**
 * The text in a native date field. A stored record changes only by hand: written back as it is shown, a date would lose
 * its seconds, and a day could move with the time zone.
 */
export function useDateEntry<Value>(model: Ref<Value>, { show, read, fillIn }: DateConversions<Value>) {
  const form = inject(formKey, undefined)
  const text = ref('')
  let own: Value

  function follow(value: Value) {
    own = form?.isNew ? fillIn(value) : value
    text.value = show(own)
    if (own !== value) model.value = own
  }

  follow(model.value)
  // What was typed stays as it is: a year comes digit by digit, and the first makes a date of long ago.
  watch(model, (value) => value !== own && follow(value))

  const entry = computed({
    get: () => text.value,
    set(typed) {
      text.value = typed
      own = read(typed)
      model.value = own
    },
  })

  let keys = ''
  function collect({ key, shiftKey, ctrlKey, metaKey }: KeyboardEvent) {
    const isCorrecting = /^(Arrow[LUD]|Page|Home|End|Backspace|Delete)/.test(key) || (key === 'Tab' && shiftKey)
    if (isCorrecting) compare()
    else if (key === ' ' || key === 'F4') pause()
    else if (key.length === 1 && !ctrlKey && !metaKey) keys += key
  }
  const isMisread = ref(false)
  watch(text, () => (isMisread.value = false), { flush: 'sync' })
  /** Browsers ignore what separates the numbers: "1/3/2027" is December 20 to them, and "1/15/2027" November 5. */
  function compare() {
    const typed = keys.match(TYPED_DATE)?.slice(1, 3)
    keys = ''
    if (typed && text.value) isMisread.value = inAnyOrder(typed) !== inAnyOrder(text.value.slice(5, 10).split('-'))
  }
  /** Without a value, either the time comes next or the date is corrected, here or in the calendar. */
  function pause() {
    if (text.value) compare()
    else if (!keys.endsWith('|')) keys = TYPED_DATE.test(keys) ? `${keys}|` : ''
  }

  const left = ref('')
  /** A year has a digit too few, or too many: to browsers, "20255" is the year 255. While it is typed, each has. */
  const hasOddYear = () => left.value === text.value && /^0(?!0[1-9])/.test(text.value)
  const check = useReadableEntry(
    'complete date',
    () => text.value,
    () => {
      if (isMisread.value) return 'Must be a date, with two digits for day and month'
      return hasOddYear() ? 'Must be a complete date' : undefined
    },
  )

  /** "3/5/24" is a day of the year 24 to browsers. "3/5/2" may stand for any of this century's years. */
  function leave(event: Event) {
    check(event)
    compare()
    const year = Number(text.value.slice(0, 4))
    if (!isMisread.value && year > 9 && year < 100) entry.value = wholeYear(year) + text.value.slice(4)
    left.value = text.value
  }

  return { entry, listeners: { onInput: check, onKeydown: collect, onClick: pause, onFocusout: leave } }
}
