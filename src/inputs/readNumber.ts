/** Whether the device's language writes 12,5. The number pads of such phones have a comma alone. */
const hasDecimalComma = new Intl.NumberFormat().format(1.5).includes(',')

/** A comma parts thousands only where three digits follow; in such a language, only where there are several. */
const thousands = hasDecimalComma ? /^\D*[1-9]\d{0,2}(,\d{3}){2,}$/ : /^\D*[1-9]\d{0,2}(,\d{3})+$/
const pointedThousands = /^\D*[1-9]\d{0,2}((\.\d{3})+,\d*|(\.\d{3}){2,})$/

/** The entry with a point before its decimals, however the person writes them. */
function withPoint(entry: string) {
  if (pointedThousands.test(entry)) return entry.replaceAll('.', '').replace(',', '.')
  return entry.includes('.') || thousands.test(entry) ? entry : entry.replace(/,(?=\d*$)/, '.')
}

/** The number that somebody has typed or pasted, as "1234.50"; undefined where it is none. */
export function numberText(entry: string) {
  const text = withPoint(entry.trim()).replace(/(?<=\d)[,\s'’](?=\d{3}(\D|$))/g, '')
  return /^[-+]?(\d+\.?\d*|\.\d+)$/.test(text) ? text : undefined
}

export function readNumber(entry: string) {
  const text = numberText(entry)
  return text === undefined ? undefined : Number(text)
}
