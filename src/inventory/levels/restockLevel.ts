import { constants } from '../../core/constants'
import type { DataRecord } from '../../core/types'
import { typedChanges } from '../../screens/saving/typedChanges'

/** Below the minimum a part is ordered, up to the maximum. */
interface Quantities {
  minimumQuantity: number | null
  maximumQuantity: number | null
}

export interface RestockLevel extends Quantities {
  /** 0 until it is stored. */
  partRestockLevelId: number
  partInventoryId: number
  /** From 1 to 12; the level for every month has none. */
  month?: number
  /** What is wrong with it, for the person alone. */
  error: string | null
}

/** Both ways in which the levels of one stocked part can be kept. */
export interface StockingLevels {
  singleLevel: RestockLevel
  monthlyLevels: RestockLevel[]
}

/** The levels of a part as a person changes them, with the choice which of both counts. */
export interface EditedLevels {
  isMonthly: boolean
  levels: StockingLevels
}

/** Months without a stored level are blank. */
export function stockingLevels(partInventoryId: number, stored: Omit<RestockLevel, 'error'>[] = []): StockingLevels {
  const blank = { partRestockLevelId: 0, partInventoryId, error: null }
  const monthlyLevels = Array.from({ length: 12 }, (_, index) => {
    const month = index + 1
    const level = stored.find((one) => one.month === month)
    return { ...blank, minimumQuantity: null, maximumQuantity: null, ...level, month }
  })
  return { singleLevel: { ...blank, minimumQuantity: 0, maximumQuantity: 0 }, monthlyLevels }
}

export const quantitiesOf = ({ minimumQuantity, maximumQuantity }: RestockLevel): Quantities => ({
  minimumQuantity,
  maximumQuantity,
})

export const levelName = ({ month }: RestockLevel) => (month ? constants.Strings.Months.FULL[month - 1] : 'Every Month')

export const LEVEL_TYPE = 'Stocking Level Type'

export const quantityFields = [
  { field: 'minimumQuantity', title: 'Minimum Quantity' },
  { field: 'maximumQuantity', title: 'Maximum Quantity' },
] as const

/** Each quantity under the name that people know it by. */
const namedQuantities = ({ levels: { singleLevel, monthlyLevels } }: EditedLevels) =>
  [singleLevel, ...monthlyLevels].flatMap((level) =>
    quantityFields.map(({ field, title }) => ({ level, field, name: `${title}, ${levelName(level)}` })),
  )

/** What is stored of the levels, to be compared. */
export const keptLevels = (edited: EditedLevels): DataRecord => ({
  [LEVEL_TYPE]: edited.isMonthly,
  ...Object.fromEntries(namedQuantities(edited).map(({ name, level, field }) => [name, level[field]])),
})

/** Whoever has entered a level has chosen its type as well. */
export function changedLevels(edited: EditedLevels, before: DataRecord): DataRecord {
  const changes = typedChanges(keptLevels(edited), before)
  return Object.keys(changes).length ? { ...changes, [LEVEL_TYPE]: edited.isMonthly } : changes
}

/** Lays the changes over levels that were read since, in place. */
export function takeLevels(edited: EditedLevels, changes: DataRecord) {
  edited.isMonthly = changes[LEVEL_TYPE] ?? edited.isMonthly
  for (const { name, level, field } of namedQuantities(edited)) if (name in changes) level[field] = changes[name]
}

/** The level with what is wrong with it. A maximum of 0 stands for none: it becomes the minimum. */
export function checkedLevel(level: RestockLevel, canHaveFractionalQuantities: boolean): RestockLevel {
  const { minimumQuantity: minimum, maximumQuantity: maximum } = level
  const faulty = (error: string) => ({ ...level, error })
  const sound = { ...level, error: null }

  if (minimum === null && maximum === null) return sound
  if (minimum === null || maximum === null) return faulty('Missing quantity')
  if (minimum > maximum) {
    return maximum === 0 ? { ...sound, maximumQuantity: minimum } : faulty('Maximum cannot be less than minimum')
  }
  const isWhole = Number.isInteger(minimum) && Number.isInteger(maximum)
  return isWhole || canHaveFractionalQuantities ? sound : faulty('Fractional quantities not allowed')
}

/** Changes the level in place, as do the checks. */
export function enterQuantity(level: RestockLevel, field: keyof Quantities, entry: string | number | null) {
  level[field] = entry === null || entry === '' ? null : Number(entry)
}

export const checkLevel = (level: RestockLevel, canHaveFractionalQuantities: boolean) =>
  void Object.assign(level, checkedLevel(level, canHaveFractionalQuantities))

/** Whether the level for every month lies within those of each month. */
export const isWithinMonths = ({ singleLevel, monthlyLevels }: StockingLevels) =>
  monthlyLevels.every(
    ({ minimumQuantity, maximumQuantity }) =>
      (singleLevel.minimumQuantity ?? 0) >= (minimumQuantity ?? 0) &&
      (singleLevel.maximumQuantity ?? 0) <= (maximumQuantity ?? 0),
  )
