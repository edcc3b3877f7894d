/*
 * Runs sample values through the pattern of each symbology, then maps descriptions to kinds. In
 * each row of the table the first list must pass and the second must fail, while an empty text
 * throws whatever the kind.
 */
import { expect, it } from 'vitest'
import { BarcodeSymbology, type BarcodeType } from './BarcodeSymbology'

// The samples sit at the limits: 44 letters are one more than code39 takes, and 01234567 fails as
// upce because seven digits follow its 0, not 5, 9, 10 or 11.
it.each<[BarcodeType, string[], string[]]>([
  ['code39', ['VEH-11 $/+%.'], ['veh', 'A'.repeat(44)]],
  ['code128', ['a\t~'], ['é']],
  ['datamatrix', ['é'], ['a\n', '€']],
  ['interleaved2of5', ['1'], ['1a']],
  ['pdf417', ['a\r\n'], ['é']],
  ['qrcode', ['https://example.org'], ['☃']],
  ['upca', ['012345678905'], ['01234567890', '0123456789050']],
  ['upce', ['012345', '0123456789', '01234567890', '012345678901'], ['01234567', '123456']],
])('%s takes %j, not %j', (type, good, bad) => {
  const symbology = new BarcodeSymbology(type)
  expect(good.map((value) => symbology.validate(value))).not.toContain(false)
  expect(bad.map((value) => symbology.validate(value))).not.toContain(true)
  expect(() => symbology.validate('')).toThrow('Cannot validate a null value')
})

it('takes an unknown kind for a data matrix', () => {
  const types = ['UPC-E Barcode', 'Data Matrix Barcode', 'Plain Text', undefined]
  expect(types.map(BarcodeSymbology.getBarcodeTypeFromDataType)).toEqual([
    'upce',
    'datamatrix',
    'datamatrix',
    'datamatrix',
  ])
})
