import { ref } from 'vue'
import { useFault } from './useFieldCell'

/**
 * Says at the field why its entry can't be stored, and keeps the form from being saved until it is mended. What a record
 * has held before stands: nobody who changes something else must mend it first.
 */
export function useEntryFault(entry: () => unknown, faultOf: () => string | undefined) {
  const given = entry()
  useFault(() => (entry() === given ? undefined : faultOf()))
}

/** Where the field itself ends, what is pasted would lose its end without a word. */
export function lengthFault(entry: unknown, maxLength: number) {
  const { length } = String(entry ?? '')
  return length > maxLength ? `Must not be longer than ${maxLength} characters, and has ${length}` : undefined
}

/**
 * The browser hands over nothing of half a date or of February 30. The control has it checked with each `input`, and at
 * `focusout`: the browser says nothing of the first keys.
 */
export function useReadableEntry(
  kind: string,
  entry: () => unknown,
  faultOf: () => string | undefined = () => undefined,
) {
  const isUnreadable = ref(false)
  useEntryFault(
    () => isUnreadable.value || entry(),
    // The record may have got another value meanwhile.
    () => (isUnreadable.value && !entry() ? `Must be a ${kind}` : faultOf()),
  )
  // Not while the event is on its way down: the message would draw the field anew before it has read what was typed.
  return function check({ target }: Event) {
    if (target instanceof HTMLInputElement) isUnreadable.value = target.validity.badInput
  }
}
