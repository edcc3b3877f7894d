/*
 * Stores settings at two levels: those of the customer, which concern no single person, and those
 * with which some people have arranged their menus and dashboards. The first function also creates
 * the setting types, so it has to run before the second, which looks up the type for users. People
 * have to exist by then as well.
 */
import { menuEntries } from '../definitions/rooms.ts'
import type { Records } from '../records.ts'

/** Screens know the first four by their ids, from 1. */
const scopes = ['Vantrel', 'User', 'Site', 'Customer', 'Organizational Unit']

/**
 * Numbers and switches are written as text here, because they are stored as they stand, without
 * the JSON step that personal values go through.
 */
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
  // Adding in the order of the list is what gives 'User' the id 2 and 'Customer' the id 4.
  const ids = new Map(scopes.map((type) => [type, add('SettingType', { type }).settingTypeId]))
  for (const [key, value] of Object.entries(customerSettings)) {
    add('Setting', { key, value, settingTypeId: ids.get('Customer'), referencedEntityId: null })
  }
  const { currencyCodeId } = add('CurrencyCode', { name: 'USD', symbol: '$' })
  add('CustomerCurrency', { currencyCodeId, isBaseCurrency: true })
}

/** How some people have arranged the client for themselves. */
export const fillOwnSettings = ({ all, add }: Records) => {
  const settingTypeId = all('SettingType').find(({ type }) => type === 'User')?.settingTypeId
  // Finds the person by first name alone, so the first match owns the setting. The value is stored
  // as JSON text.
  const keep = (firstName: string, key: string, value: unknown) => {
    const referencedEntityId = all('Person').find((person) => person.firstName === firstName)?.personId
    add('Setting', { key, value: JSON.stringify(value), settingTypeId, referencedEntityId })
  }

  // Copies the menu entry, so marking it as a favorite leaves the shared one unchanged.
  const entry = (name: string) => ({ ...menuEntries.find((entry) => entry.name === name), favorite: true })
  const made = { custom: true, favorite: true, mobile: true, browser: true }
  const stock = [entry('assets-list'), entry('parts-list')]
  const workshop = {
    id: 'workshop',
    name: 'folder-workshop',
    title: 'Workshop',
    icon: 'tab',
    folder: true,
    items: stock,
  }
  // The id and title come after the copied entry and replace its own.
  const reports = { ...entry('work-requests-list'), id: 'reports', title: 'What Drivers Report' }
  keep('Theo', 'navigation-favorites', ['my-tasks-list', 'assets-list', 'parts-list'])
  keep('Theo', 'custom-navigation', [{ ...reports, ...made }])
  keep('Theo', 'ordered-navigation', [entry('my-tasks-list'), { ...workshop, ...made }, { ...reports, ...made }])

  // Both cards are 6 wide and start at x 0 and 6, so they stand side by side.
  const place = { y: 0, w: 6, h: 4, parameters: null }
  const cards = [
    { name: 'work-orders-list', title: 'Work Orders', x: 0, ...place },
    { name: 'parts-list', title: 'Parts', x: 6, ...place },
  ]
  keep('Alice', 'dashboards', [{ default: true, name: 'Default', cards, floats: [] }])
}
