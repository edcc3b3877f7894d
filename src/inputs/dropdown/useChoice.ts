import { inject, nextTick, watch, type Ref } from 'vue'
import { formKey } from '../../core/contexts'
import type { DataRecord } from '../../core/types'
import { deepCopy, isRecord } from '../../core/values'
import type { DropDownProps, DropDownValue, OptionValue } from './dropDownProps'
import { optionField } from './option'
import { sourceValues } from './optionQuery'
import { isSet, useOptions } from './useOptions'

const isSingle = (value: unknown) => isSet(value) && !Array.isArray(value)

interface ChoiceEvents {
  /** There is another list of options. */
  onNewList: (options: DataRecord[]) => void
  /** Something else is chosen: this option, if the list holds it. */
  onChange: (option?: DataRecord) => void
}

/**
 * What is chosen in a look-up field. The record on the screen gets the chosen option beside its id, and where the
 * options depend on other fields of the record, a change there brings other options.
 */
export function useChoice(
  props: Readonly<DropDownProps>,
  model: Ref<DropDownValue | undefined>,
  { onNewList, onChange }: ChoiceEvents,
) {
  const options = useOptions(props, model, () => {
    addUnknownValue()
    onNewList(options.options.value)
    if (isSet(model.value)) writeIntoItem(model.value)
    void nextTick(chooseLoneOption)
  })
  const { fixed, settled, list, searchText, isChosen, optionOf, valueOf, dropDownValue, searched, chosenValues } =
    options

  // Into a stored record goes only what the person changes, however well another value would fit the options.
  const form = inject(formKey, undefined)
  const mayCorrect = () => form?.isNew !== false

  let current = model.value

  /** The record has the option before anybody hears of its id. */
  function choose(value: DropDownValue) {
    if (value === current) return
    current = value
    writeIntoItem(value)
    model.value = value
    if (props.resource?.value) onChange(optionOf(value))
  }

  const clear = () => choose(props.multiple ? [] : null)

  function handleSelect(option: DataRecord) {
    const value = valueOf(option)
    if (!optionOf(value)) {
      // Found by a search, beyond the options that had been read.
      options.add([option])
      onNewList(options.options.value)
    }
    const others = chosenValues.value.filter((one) => one !== value)
    if (!props.multiple) choose(value)
    else choose(isChosen(option) ? others : [...others, value])
  }

  const handleRemoveTag = (position: number) => choose(chosenValues.value.filter((_, index) => index !== position))

  /**
   * A field that can't be emptied takes the only option that there is. What a search has left may not be all, nor what a
   * host offers that does the searching itself.
   */
  function chooseLoneOption() {
    const isLocked = props.readonly && !props.populate
    if (
      !mayCorrect() ||
      props.useCustomQueryHandler ||
      searchText.value ||
      list.value.length !== 1 ||
      chosenValues.value.length > 0
    )
      return
    if (!props.clearable && !props.multiple && !isLocked) choose(valueOf(list.value[0]))
  }

  watch(model, async (value) => {
    if (value === current) return
    current = value
    if (!settled.value) return

    addUnknownValue()
    if (!fixed.value) {
      options.add(await options.fetchSelectedValueItems(options.options.value))
      if (model.value !== value) return
    }
    // An empty list is one that has yet to come.
    if (fixed.value?.length && isSingle(value) && !optionOf(value) && mayCorrect()) return clear()
    writeIntoItem(value)
    if (props.resource?.value) onChange(optionOf(value))
  })

  function addUnknownValue() {
    const { allowCreate, value: field } = props.resource ?? {}
    if (!allowCreate || !field) return
    options.add(chosenValues.value.filter((value) => !optionOf(value)).map((value) => ({ [field]: value })))
  }

  const relationOf = (field: string) => (field.endsWith('Id') ? field.slice(0, -2) : undefined)

  /** Beside its id, "partId", the item holds the chosen record itself: "part". */
  function writeIntoItem(value?: DropDownValue) {
    const { item, field = '', formType } = props
    const target = relationOf(field)
    if (!item || !target || formType === 'Settings' || Array.isArray(value)) return
    if (!isSet(value)) {
      if (item[target]) item[target] = null
      return
    }
    const option = optionOf(value)
    if (!option || item[target]?.[field] === value) return

    // "part.partId": the option only leads to the record that is chosen.
    const [, nested] = dropDownValue.value?.split('.') ?? []
    // Other fields show the same option, and forms change their records in place.
    item[target] = deepCopy(nested ? option[relationOf(nested) ?? nested] : option)
  }

  /** Until its option is there, and where it never comes, a value shows as the record that the item holds beside its id. */
  function heldOption(value: OptionValue) {
    const held = props.item?.[relationOf(props.field ?? '') ?? '']
    const [outer, nested] = dropDownValue.value?.split('.') ?? []
    const option = nested ? { [outer]: held } : held
    const isWhole = isRecord(held) && searched.value.every((path) => optionField(option, path) !== null)
    return isWhole && valueOf(option) === value ? option : undefined
  }
  const shownOption = (value: OptionValue): DataRecord | undefined => optionOf(value) ?? heldOption(value)

  const sourcesIn = (record?: DataRecord | null) => sourceValues(props.resource?.operation, record)
  /** Pairs of what changed: before and now. */
  const changesOf = (before: unknown[], now: unknown[]) =>
    now.map((value, index) => [before[index], value]).filter(([former, value]) => String(former) !== String(value))

  watch(
    () => [props.item, sourcesIn(props.item)] as const,
    ([item, now], [formerItem, before]) => {
      const changes = changesOf(before, now)
      if (changes.length === 0) return
      // Another record brings its own value along.
      if (item === formerItem && changes.some((change) => change.every(isSet))) clear()
      void nextTick(options.fetchOthers)
    },
  )

  watch(
    () => sourcesIn(props.relatedItem),
    (now, before) => {
      if (changesOf(before, now).length > 0 && now.some(isSet)) void options.fetchOthers()
    },
  )

  watch(fixed, (given, former) => {
    // What the host finds for a search text need not hold the chosen option.
    const isKept = searchText.value || !mayCorrect()
    if (isKept) options.add((former ?? []).filter(isChosen))
    void options.fetchData()
    // A host that hands over a list of its own decides for itself what becomes of the value.
    if (!isKept && !props.data && given && isSingle(model.value) && !optionOf(model.value)) clear()
  })

  watch(
    () => props.readonly,
    (isLocked) => {
      if (!isLocked) void options.fetchData()
    },
  )

  return { ...options, shownOption, clear, handleSelect, handleRemoveTag }
}
