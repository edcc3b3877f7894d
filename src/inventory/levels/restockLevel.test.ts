/*
 * Checks the rules for one level and the merging of two people's edits. The merging tests build
 * every state from the same blank levels, apply small change functions to it, and compare the
 * merged result with a state that had the expected changes applied directly.
 */
import { expect, it } from 'vitest'
import { changedLevels, checkedLevel, type EditedLevels, keptLevels, stockingLevels, takeLevels } from './restockLevel'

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
  // Where a row names no fifth value, the maximum has to stay as it was. Only the row with 5 and 0
  // names one: its maximum becomes 5.
  const [hasFractions, error, becomes = maximumQuantity] = rest
  // An error left from before shows that the check replaces it, with null too.
  const level = { ...singleLevel, minimumQuantity, maximumQuantity, error: 'Of the last check' }
  expect(checkedLevel(level, hasFractions)).toEqual({ ...level, maximumQuantity: becomes, error })
})

type Change = (edited: EditedLevels) => void
/**
 * Month 0 stands for the single level, 1 to 12 for the entry at month - 1.
 */
const enter =
  (month: number, minimumQuantity: number): Change =>
  ({ levels: { singleLevel, monthlyLevels } }) =>
    void Object.assign(month ? monthlyLevels[month - 1] : singleLevel, { minimumQuantity })
const chooseType =
  (isMonthly: boolean): Change =>
  (edited) =>
    void (edited.isMonthly = isMonthly)

it.each<[string, mine: Change[], theirs: Change[], both: Change[]]>([
  ['months of two people', [enter(3, 4)], [enter(12, 9)], [enter(3, 4), enter(12, 9)]],
  ['what others have made of it, unless something was typed', [], [chooseType(false)], [chooseType(false)]],
  ['the type for which a level was entered', [enter(3, 4)], [chooseType(false)], [enter(3, 4)]],
])('keeps %s', (_, mine, theirs, both) => {
  // Each call builds its own levels, because the changes and takeLevels write in place.
  const after = (changes: Change[]) => {
    const edited: EditedLevels = { isMonthly: true, levels: stockingLevels(7) }
    for (const change of changes) change(edited)
    return edited
  }
  const stored = after(theirs)
  // In the last case others switch to the single level while March gets a minimum of 4.
  // changedLevels adds the monthly type to that entry, so takeLevels sets isMonthly back to true.
  takeLevels(stored, changedLevels(after(mine), keptLevels(after([]))))
  expect(stored).toEqual(after(both))
})
