import { expect, it } from 'vitest'
import { checkedLevel, stockingLevels } from './restockLevel'

const { singleLevel } = stockingLevels(7)

it.each<
  [minimum: number | null, maximum: number | null, hasFractions: boolean, error: string | null, becomes?: number]
>([
  [null, null, false, null],
  [5, null, false, 'Missing quantity'],
  [null, 0, false, 'Missing quantity'],
  [0, 0, false, null],
  [5, 5, false, null],
  [5, 3, false, 'Maximum cannot be less than minimum'],
  [5, 0, false, null, 5],
  [2, 2.5, false, 'Fractional quantities not allowed'],
  [2, 2.5, true, null],
])('checks a minimum of %s with a maximum of %s (fractions: %s)', (minimumQuantity, maximumQuantity, ...rest) => {
  const [hasFractions, error, becomes = maximumQuantity] = rest
  const level = { ...singleLevel, minimumQuantity, maximumQuantity, error: 'Of the last check' }
  expect(checkedLevel(level, hasFractions)).toEqual({ ...level, maximumQuantity: becomes, error })
})
