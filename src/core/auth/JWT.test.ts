/*
 * Checks that a token's claims survive both Base64 alphabets, and that each malformed token ends
 * in the same error.
 */
import { expect, it } from 'vitest'
import { JWT } from './JWT'

it('reads claims in either form of Base64, whatever letters they hold', () => {
  const claims = { exp: 1709647629, username: 'jürgen?>~' }
  const payload = Buffer.from(JSON.stringify(claims))
  // Makes sure that the sample holds a character in which the two alphabets differ; otherwise both
  // rounds would test the same.
  expect(payload.toString('base64url')).toMatch(/[-_]/)

  for (const form of ['base64url', 'base64'] as const) {
    const token = new JWT(`e30.${payload.toString(form)}.signature`)
    expect(token.payload).toEqual(claims)
    expect(token.getExpirationAsDate()).toEqual(new Date('2024-03-05T14:07:09Z'))
  }
})

it.each(['', 'text', 'e30.e30', 'e30.!.s', 'e30.e3.s'])('refuses "%s"', (text) => {
  expect(() => new JWT(text)).toThrow('Not a JWT.')
})
