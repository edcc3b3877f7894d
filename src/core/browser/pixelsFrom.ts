/**
 * Converts a length to pixels: 25.4 mm at 96 dots per inch give 96. An unlisted unit counts as
 * pixels.
 */
export function pixelsFrom(length: number, unit = 'px', dotsPerInch = 96) {
  switch (unit) {
    case 'in':
      return length * dotsPerInch
    case 'cm':
      return (length * dotsPerInch) / 2.54
    case 'mm':
      return (length * dotsPerInch) / 25.4
    default:
      return length
  }
}
