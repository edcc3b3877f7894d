/*
 * Checks that quantity, price and total of a line agree again after one of them changes, and which
 * of price and total then counts as entered last. Each row of the table gives the line before,
 * what is entered, whether the total is to be kept, and the line that must result.
 */
import { expect, it } from 'vitest'
import { type LineAmounts, priceLine } from './linePrice'

const line = (quantity: number | null, price: number, totalPrice: number) => ({ quantity, price, totalPrice })

it.each<[string, LineAmounts, LineAmounts, boolean, LineAmounts]>([
  ['a total makes the price', line(4, 0, 0), { totalPrice: 100 }, false, line(4, 25, 100)],
  ['a price makes the total', line(3, 20, 60), { price: 0.1 }, true, line(3, 0.1, 0.3)],
  ['half a gallon has half the price', line(1, 30, 30), { quantity: 0.5 }, false, line(0.5, 30, 15)],
  ['half a gallon has a whole price', line(0.5, 0, 0), { totalPrice: 15 }, false, line(0.5, 30, 15)],
  ['an entered total stays with another quantity', line(4, 25, 100), { quantity: 5 }, true, line(5, 20, 100)],
  ['an entered price stays with another quantity', line(5, 10, 50), { quantity: 2 }, false, line(2, 10, 20)],
  ['nothing costs nothing', line(2, 10, 20), { quantity: 0 }, true, line(0, 0, 0)],
  ['nothing has no price', line(0, 0, 0), { totalPrice: 20 }, false, line(0, 0, 20)],
  ['nothing has no total', line(0, 0, 0), { price: 20 }, false, line(0, 20, 0)],
  ['an entered total waits for the quantity', line(4, 25, 100), { quantity: null }, true, line(null, 25, 100)],
  ['no quantity empties the total of a price', line(4, 25, 100), { quantity: null }, false, line(null, 25, 0)],
  ['a quantity alone has no price', line(null, 0, 0), { quantity: 3 }, true, line(3, 0, 0)],
  ['what disagrees stays until it is changed', line(4, 25, 90), {}, false, line(4, 25, 90)],
])('%s', (_, before, entered, keepsTotal, expected) => {
  // The entry is laid over the old line, and the amounts that follow from it over that. With 4
  // pieces, a total of 100 adds a price of 25; with a kept total, a change to 5 pieces makes it
  // 20.
  const changed = { ...before, ...entered }
  expect({ ...changed, ...priceLine(changed, before, keepsTotal).changes }).toEqual(expected)
})

it('keeps what was entered last: the total or the price', () => {
  // The total went from 100 to 90, which turns the flag on although false was passed in.
  expect(priceLine(line(4, 25, 90), line(4, 25, 100), false).keepsTotal).toBe(true)
  expect(priceLine(line(4, 20, 100), line(4, 25, 100), true).keepsTotal).toBe(false)
})
