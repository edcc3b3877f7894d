/** Names of the service arrive as "Work Order", "work_order", "asset.name" or "work-order". */
const nameParts = (text?: string | null) => (text ?? '').split(/[.\s_-]/)

/** Runs of small letters with the capital before them; digits and other signs are left out. */
const letterRuns = (text?: string | null) => (text ?? '').match(/[A-Z]?[a-z]+/g) ?? []

const upperFirst = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)
const lowerFirst = (text: string) => text.charAt(0).toLowerCase() + text.slice(1)

export const capitalize = (value?: unknown) => upperFirst(String(value ?? ''))

export function camelCase(text?: string | null) {
  const [first, ...later] = nameParts(text)
  return lowerFirst(first) + later.map(upperFirst).join('')
}

export const pascalCase = (text?: string | null) => nameParts(text).map(upperFirst).join('')

export const kebabCase = (text?: string | null) => letterRuns(text).join('-').toLowerCase()

export const snakeCase = (text?: string | null) => letterRuns(text).join('_')

export const wordCase = (text?: string | null) => letterRuns(text).join(' ')

/** The first words of a text, and " ..." when there are more. */
export function words(text?: string | null, count = Infinity) {
  const all = (text ?? '').trim().split(' ')
  return all.length > count ? `${all.slice(0, count).join(' ')} ...` : (text ?? '')
}

export function pluralize(word = '') {
  if (/[iosux]$/.test(word)) return `${word}es`
  return /[^aeiou]y$/.test(word) ? word.replace(/y$/, 'ies') : `${word}s`
}

export const pluralizeIfPlural = (word = '', count = 2) => (count === 0 || count > 1 ? pluralize(word) : word)

export function singularize(word = '') {
  if (word === 'taxes') return 'tax'
  return word.replace(/s$/, '').replace(/(^|[^aeiou])ie$/, '$1y')
}

/** The column name under which lists show a custom field. */
export const customFieldColumn = (text = '') => text.replace(/[\s@%&/?!$:;*^-]/g, '_')
