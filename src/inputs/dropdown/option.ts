import { soughtWords } from '../../core/api/query'
import { date } from '../../core/formats'
import type { InputResource, LabelPart } from '../../core/schema'
import type { DataRecord, DataValue } from '../../core/types'
import { getObjectProperty } from '../../core/values'

/** The plain value at a path into the option. */
export const optionField = (option: DataRecord, path = ''): DataValue =>
  option[path] ?? getObjectProperty(option, path) ?? null

function fieldText(option: DataRecord, path?: string) {
  const value = optionField(option, path)
  return value instanceof Date ? date(value) : String(value ?? '')
}

const partText = (option: DataRecord, { text, field }: LabelPart) => text ?? fieldText(option, field)

/** What a field shows of its chosen option. */
export function optionText(option: DataRecord, resource?: InputResource, label?: string) {
  const parts = resource?.labels?.selected?.fields ?? [{ field: label }]
  return parts.map((part) => partText(option, part)).join('')
}

/** The fields of an option that a search looks at. */
export function searchedFields(resource?: InputResource, label?: string) {
  const parts = resource?.labels?.selected?.fields ?? [{ field: label }]
  return parts.flatMap(({ field }) => field ?? [])
}

const plain = (text: string) => text.trim().replace(/\s+/g, ' ').toLowerCase()

/** Whether the fields hold all words of the text, be it each in another one. */
export function matches(option: DataRecord, text: string, fields: string[]) {
  const words = soughtWords(plain(text))
  const values = words.length ? fields.map((field) => plain(fieldText(option, field))) : []
  return words.every((word) => values.some((value) => value.includes(word)))
}

/** "U20" is a word of its own first, and only then a number 20. */
const numberPatterns = [/\p{L}*\d+/gu, /\d+/g]

/** Codes begin with zeros that nobody types. */
const numbersIn = (text: string, pattern: RegExp) =>
  (text.match(pattern) ?? []).map((number) => number.replace(/^0+(?=\d)/, ''))

/**
 * The place of the option that a text means: one that it names in full, as the field shows it or by one of its values,
 * comes before one that it begins, and this before one that holds its words. Where several do, nobody can tell which.
 */
export function likeliest(
  options: DataRecord[],
  text: string,
  resource?: InputResource,
  label?: string,
  inFull = false,
) {
  const sought = plain(text)
  const fields = searchedFields(resource, label)
  const names = options.map((option) =>
    [optionText(option, resource, label), ...fields.map((field) => fieldText(option, field))].map(plain),
  )
  const isNamed = [([name]: string[]) => name === sought, (texts: string[]) => texts.includes(sought)]
  const isMeantBy = numberPatterns.flatMap((pattern) => {
    // Vehicle 12 is not meant by 120, nor is 120 by 12, even if there is no other.
    const numbers = numbersIn(sought, pattern)
    const hasNumbers = (texts: string[]) =>
      numbers.every((number) => numbersIn(texts.join(' '), pattern).includes(number))
    return [
      (texts: string[]) => hasNumbers(texts) && texts.some((name) => name.startsWith(sought)),
      (texts: string[], place: number) => hasNumbers(texts) && matches(options[place], text, fields),
    ]
  })

  for (const isMeant of inFull ? isNamed : [...isNamed, ...isMeantBy]) {
    const places = names.flatMap((texts, place) => (isMeant(texts, place) ? [place] : []))
    if (places.length) return places.length === 1 ? places[0] : -1
  }
  return -1
}

const column = (option: DataRecord, part: LabelPart) => ({ text: partText(option, part), style: part.style })

/** Without any of its values, "In stock: " says nothing. */
function saysSomething(option: DataRecord, parts: LabelPart[]) {
  const fields = parts.filter(({ text }) => text === undefined)
  return !fields.length || fields.some((part) => partText(option, part))
}

/** What an option shows in the list, line by line. */
export const optionLines = (option: DataRecord, resource?: InputResource) =>
  (resource?.labels?.rows ?? [])
    .filter(({ columns }) => saysSomething(option, columns))
    .map(({ columns }) => columns.map((part) => column(option, part)))

/** Below these lines: its label, unless they show it, and beside it whatever else tells it from the others. */
export function optionColumns(option: DataRecord, resource?: InputResource, label?: string) {
  const lines = resource?.labels?.rows
  const isShown = lines && (!label || lines.some(({ columns }) => columns.some(({ field }) => field === label)))
  const heading = column(option, label ? { field: label } : { text: optionText(option, resource) })
  const further = (resource?.secondaryDisplayValues ?? []).map((entry) => {
    if (typeof entry === 'string') return column(option, { field: entry })
    return { text: (entry.label ?? '') + fieldText(option, entry.field), style: entry.style }
  })
  return isShown ? further : [heading, ...further]
}

/** Each value once, the first option that has it; persons without a real name come last. */
export function arrangeOptions(options: DataRecord[], value?: string, resource?: InputResource) {
  const taken = new Set<DataValue>()
  const isNew = (key: DataValue) => !taken.has(key) && taken.add(key)
  const arranged = value ? options.filter((option) => isNew(optionField(option, value))) : options
  if (resource?.resource !== 'personnel') return arranged

  const isNamed = ({ lastName }: DataRecord) => lastName !== 'Unspecified'
  return [...arranged.filter(isNamed), ...arranged.filter((person) => !isNamed(person))]
}
