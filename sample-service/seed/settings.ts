import type { Records } from '../records.ts'

/** Screens know the first four by their ids, from 1. */
const scopes = ['Vantrel', 'User', 'Site', 'Customer', 'Organizational Unit']

const customerSettings = {
  'Vantrel.Customer.CompanyName': 'Brightwater County Fleet',
  'Vantrel.Inventory.PartPricingDecimalPlaces': '2',
  'Vantrel.Inventory.PartPricingMethod': 'FIFO',
  'Vantrel.Maintenance.ApprovalProcessRequired': 'true',
  'Vantrel.Maintenance.ScheduleProcessRequired': 'true',
  'Vantrel.Maintenance.ReviewProcessRequired': 'true',
  'Vantrel.Maintenance.AutoAssetOutOfService': 'Prompt',
  'Vantrel.Maintenance.TaskFailureCodeRequired': 'false',
  'Vantrel.Maintenance.WorkAccomplishedCode': 'true',
  'Vantrel.Personnel.AllowManualLaborCreation': 'Enabled',
}

export const fillSettings = ({ add }: Records) => {
  const ids = new Map(scopes.map((type) => [type, add('SettingType', { type }).settingTypeId]))
  for (const [key, value] of Object.entries(customerSettings)) {
    add('Setting', { key, value, settingTypeId: ids.get('Customer'), referencedEntityId: null })
  }
  const { currencyCodeId } = add('CurrencyCode', { name: 'USD', symbol: '$' })
  add('CustomerCurrency', { currencyCodeId, isBaseCurrency: true })
}
