import { constants } from '../../core/constants'
import type { SchemaProperty } from '../../core/schema'
import type { DataValue } from '../../core/types'

type Stored = string | null | undefined

/** A setting that a site or an organizational unit can have in place of the company's. */
export interface Override extends SchemaProperty {
  /** What its control shows, given the value of its own and the company's. */
  read: (own: Stored, company: Stored) => DataValue
  /** What is stored for a choice. Without a text, the company's value holds again. */
  write: (chosen: DataValue) => string | undefined
}

const INHERIT = 'inherit'

const sameText = (one: Stored, other: string) => one?.toLowerCase() === other.toLowerCase()

/** One of a few values, by their labels, or that of the company. */
function choice(title: string, values: Record<string, string>): Override {
  const options = Object.entries(values).map(([label, value]) => ({ label, value }))
  return {
    title,
    inputType: 'InputButtonGroup',
    data: [{ label: 'Inherit', value: INHERIT }, ...options],
    read: (own) => options.find(({ value }) => sameText(own, value))?.value ?? INHERIT,
    write: (chosen) => (chosen === INHERIT ? undefined : chosen),
  }
}
const yesOrNo = (title: string) => choice(title, { Yes: 'true', No: 'false' })

const repairTimeMethod: Override = {
  title: 'Default Standard Repair Time Method',
  inputType: 'InputDropDown',
  data: Object.values(constants.Maintenance.StandardRepairEstimateMethodTypes).map((type) => ({
    StandardRepairEstimateMethodType: type,
  })),
  valueName: 'StandardRepairEstimateMethodType',
  displayValueName: 'StandardRepairEstimateMethodType',
  read: (own) => own || null,
  write: (chosen) => chosen || undefined,
}

const clocking: Override = {
  title: 'Technicians must Clock In/Out',
  inputType: 'InputBoolean',
  read: (own, company) => sameText(own || company, 'Enabled'),
  write: (isOn) => (isOn ? 'Enabled' : 'false'),
}

const { Accounting, Maintenance, Personnel } = constants

export const siteOverrides: Record<string, Override> = {
  [Maintenance.FAILURE_CODE_REQUIRED]: yesOrNo('Failure Code Required?'),
  [Maintenance.WORK_ACCOMPLISHED_CODE_REQUIRED]: yesOrNo('Task Requires Work Accomplished Code?'),
  [Maintenance.STANDARD_REPAIR_ESTIMATE_METHOD]: repairTimeMethod,
  [Accounting.ALLOW_MODIFY_TRANSACTIONS_DURING_GRACE_PERIOD]: yesOrNo('Allow Updating Transactions in Grace Period'),
  [Personnel.ALLOW_MANUAL_LABOR_CREATION]: clocking,
  [Maintenance.WARRANTY_CLAIM_DISPLAY_WARRANTY_ALERTS]: yesOrNo('Display Warranty Alerts'),
}

export const unitOverrides: Record<string, Override> = {
  [Accounting.FIRST_DAY_OF_WEEK]: choice('First Day of Week', { Sunday: 'Sunday', Monday: 'Monday' }),
}
