/*
 * Checks what `readNumber` makes of typed text where people write 12.5 and where they write 12,5.
 * The module settles which it is while it loads, so it is loaded anew for both, with
 * `Intl.NumberFormat` replaced beforehand.
 */
import { expect, it, vi } from 'vitest'

const [english, german] = ['en-US', 'de-DE'].map((language) => new Intl.NumberFormat(language))

it.each([
  // As it is read where people write 12.5, and where they write 12,5.
  ['12,5', 12.5, 12.5],
  ['12.5', 12.5, 12.5],
  [' 1,234.5 ', 1234.5, 1234.5],
  ['1.234,5', 1234.5, 1234.5],
  ['1.234.567', 1234567, 1234567],
  ['1 234,5', 1234.5, 1234.5],
  ['40,125', 40125, 40.125],
  ['0,125', 0.125, 0.125],
  ['1,234,567', 1234567, 1234567],
  ['-7', -7, -7],
  ['12,', 12, 12],
  ['1-2', undefined, undefined],
  ['1:30', undefined, undefined],
  ['1.2.3', undefined, undefined],
  ['12,5.3', undefined, undefined],
  ['12E5', undefined, undefined],
])('reads %j as %d, or %d with a decimal comma', async (entry, withPoint, withComma) => {
  for (const [format, number] of [[english, withPoint] as const, [german, withComma] as const]) {
    vi.spyOn(Intl, 'NumberFormat').mockImplementation(function () {
      return format
    })
    // Otherwise the import would hand back the module of the former round, with its decimal sign.
    vi.resetModules()
    const { readNumber } = await import('./readNumber')
    expect(readNumber(entry)).toBe(number)
  }
})
