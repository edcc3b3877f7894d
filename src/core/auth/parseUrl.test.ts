/*
 * Checks two ways to read an address: in raw parts, and as the decoded answer of the authorization
 * server.
 */
import { expect, it } from 'vitest'
import { parseUrl, readAnswer } from './parseUrl'

it('takes an address apart without decoding it', () => {
  expect(parseUrl('https://host.example:8443/a//b%20c/?code=abc&scope=x%20y&pad=a==#/auth')).toEqual({
    scheme: 'https',
    host: 'host.example',
    port: '8443',
    path: ['a', 'b%20c'],
    query: [
      ['code', 'abc'],
      ['scope', 'x%20y'],
      ['pad', 'a=='],
    ],
    fragment: '/auth',
  })
  // Splitting an empty query still yields one piece, hence a pair of empty strings and not an
  // empty list.
  expect(parseUrl('https://host.example').query).toEqual([['', '']])
})

// A "+" is read as a space, and "%2B" as a plus.
it.each([
  'https://host.example/?code=a%2Bb&scope=x+y#/auth',
  'https://host.example/#/auth?code=a%2Bb&scope=x%20y',
  'https://app.example?code=a%2Bb&scope=x%20y',
])('reads the answer in %s', (address) => {
  expect(readAnswer(address)).toEqual({ code: 'a+b', scope: 'x y' })
})
