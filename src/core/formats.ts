import { textFromBase64 } from './browser/base64'
import { constants } from './constants'
import { readDate } from './dates'
import { useCurrency } from './stores/currency'
import { useSettings } from './stores/settings'
import {
  camelCase,
  capitalize,
  customFieldColumn,
  kebabCase,
  pascalCase,
  pluralize,
  pluralizeIfPlural,
  singularize,
  snakeCase,
  wordCase,
  words,
} from './text'
import type { DataValue } from './types'

const { PART_PRICING_ALLOWED_DECIMAL_PRECISION } = constants.Inventory

function instantOf(value: DataValue) {
  const instant = value ? readDate(value) : undefined
  return instant && !Number.isNaN(instant.getTime()) ? instant : undefined
}

// Browsers keep the format ready that they have by themselves. One of our own would take fifty times as long.

/** 3/5/2024 */
export const date = (value: DataValue) => instantOf(value)?.toLocaleDateString('en-US') ?? ''

/** 3/5/2024 2:07 PM */
export function dateTime(value: DataValue) {
  const timeZone = reportTimeZone()
  const text = instantOf(value)?.toLocaleString('en-US', timeZone ? { timeZone } : undefined) ?? ''
  // The browser's text comes with seconds, a comma behind the date and a narrow no-break space before AM and PM.
  return text.replace(/:\d\d\s/, ' ').replace(/,?\s/g, ' ')
}

/** A page that is printed as a report is drawn elsewhere, and is told the zone of the person who asked for it. */
function reportTimeZone(): string | undefined {
  try {
    const { operation } = JSON.parse(sessionStorage.getItem('params') ?? '{}')
    if (!operation) return undefined
    const { currentTimezone } = JSON.parse(textFromBase64(operation))
    // The formatter refuses a name that is no zone.
    return new Intl.DateTimeFormat('en-US', { timeZone: currentTimezone }).resolvedOptions().timeZone
  } catch {
    return undefined
  }
}

/** $1,234.50 */
export function currency(value: DataValue, decimals = pricingDecimals()) {
  if (!value && value !== 0) return ''
  const digits = Number(value).toFixed(decimals)
  return (useCurrency().baseCurrencyCodeSymbol ?? '') + digits.replace(/\B(?=(\d{3})+\.)/g, ',')
}

const pricingDecimals = () => Number(useSettings().setting(PART_PRICING_ALLOWED_DECIMAL_PRECISION)?.value ?? 0)

/** 25.60 % */
export const percentage = (value: DataValue, decimals = 2) =>
  value ? `${(Number(value) * 100).toFixed(decimals)} %` : ''

/** A list's number in the format of its column: "c2", "n0", "p1". Everything else stays as it is. */
export function gridFormatFilter(value: DataValue, column?: { type?: string; format?: string } | null) {
  const [, kind, decimals] = column?.format?.match(/^([cnp])(\d*)$/i) ?? []
  if (column?.type !== 'number' || typeof value !== 'number' || !kind) return value

  const digits = decimals ? Number(decimals) : 2
  if (kind.toLowerCase() === 'c') return currency(value, digits)
  const write = (number: number) =>
    number.toLocaleString('en-US', { minimumFractionDigits: digits, maximumFractionDigits: digits })
  return kind.toLowerCase() === 'p' ? `${write(value * 100)} %` : write(value)
}

/** Any value as people read it, in the format of its field. */
export function valueText(value: DataValue, field?: { type?: string; format?: string } | null): DataValue {
  if (Array.isArray(value)) return value.map((one) => valueText(one, field)).join(', ')
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  if (field?.type === 'date') return (field.format === 'd' ? date(value) : dateTime(value)) || value
  // Years and counts come with a plain "n".
  return field?.format === 'n' ? value : gridFormatFilter(value, field)
}

/** How templates write values: `$filters.date(item.createdOn)`. */
export const filters = {
  date,
  dateTime,
  currency,
  percentage,
  capitalize,
  camelCase,
  pascalCase,
  kebabCase,
  snakeCase,
  wordCase,
  words,
  pluralize,
  pluralizeIfPlural,
  singularize,
  gridFormatFilter,
  customFieldColumn,
}
