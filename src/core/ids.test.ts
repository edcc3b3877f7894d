/*
 * Checks the shape of random identifiers over many rounds, as a single one could fit by chance.
 */
import { expect, it } from 'vitest'
import { hex, uuid4 } from './ids'

it('makes version-4 identifiers', () => {
  const ids = Array.from({ length: 200 }, uuid4)
  for (const id of ids) expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/)
  expect(new Set(ids).size).toBe(200)
})

it('makes keys of exactly the wanted length, without a leading zero in any block', () => {
  for (let round = 0; round < 200; round++) {
    expect(hex(4)).toMatch(/^[1-9a-f][\da-f]{3}$/)
    // Twelve digits come as a block of eight and one of four, each drawn again while it starts
    // with zero.
    expect(hex(12)).toMatch(/^[1-9a-f][\da-f]{7}[1-9a-f][\da-f]{3}$/)
  }
  expect(hex()).toHaveLength(32)
})
