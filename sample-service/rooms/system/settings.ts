/*
 * Keeps settings at several scopes, from the whole company down to one person, and finds out which
 * one applies. Each setting points to its scope by a type id and, where the scope needs it, to a
 * site or person by a second id. Reading sorts the settings from the most particular scope to the
 * widest, so that the first match wins. Removing a setting lets the next wider one show through.
 * The first records are filled in a fixed order, because the later steps rely on the scopes being
 * there.
 */
import type { Call } from '../../call.ts'
import { type Card, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, notes, referTo, text } from '../../definitions/kind.ts'
import { existing, requireRight } from '../../editing.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { menuOf } from './menu.ts'

/** The scope of what a person keeps for themselves; screens know it by this id. */
const userSettingType = 2

/** The most particular scope first. */
const precedence = ['User', 'Site', 'Organizational Unit', 'Customer', 'Vantrel']

/**
 * Sorts a copy, so the records keep their order, and settings of one scope stay in the order they
 * were added. A new scope must be entered in the precedence too: an unlisted one would rank as -1
 * and come before "User".
 */
const settingsByScope = ({ fleet: { records } }: Call) => {
  const scopeOf = (setting: Row) => String(records.find('SettingType', setting.settingTypeId)?.type)
  const rank = (setting: Row) => precedence.indexOf(scopeOf(setting))
  return records
    .all('Setting')
    .toSorted((one, other) => rank(one) - rank(other))
    .map((setting) => ({ setting, scope: scopeOf(setting) }))
}

/** Screens know the first four by their ids, from 1. */
const scopes = ['Vantrel', 'User', 'Site', 'Customer', 'Organizational Unit']

/**
 * Values are kept as text, numbers and yes-or-no choices included, so readers have to compare with
 * "true" or "2".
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
  'Vantrel.Procurement.ApprovalProcessRequired': 'true',
}

const addCustomerSettings = ({ add }: Records) => {
  // The scopes are added in the order of their list, which gives "User" the id 2 that
  // userSettingType counts on. Another order would turn personal settings into settings of some
  // other scope.
  const ids = new Map(scopes.map((type) => [type, add('SettingType', { type }).settingTypeId]))
  for (const [key, value] of Object.entries(customerSettings)) {
    // What holds for the whole customer belongs to no site or person, hence the null.
    add('Setting', { key, value, settingTypeId: ids.get('Customer'), referencedEntityId: null })
  }
}

/** The one site where labor may be written down afterwards, by hand. */
const addSiteSettings = ({ all, add }: Records) => {
  const siteId = all('Site').find(({ name }) => name === 'North Depot')?.siteId
  // The scope is looked up by its name, so addCustomerSettings must have added it before.
  const { settingTypeId } = all('SettingType').find(({ type }) => type === 'Site') ?? {}
  const key = 'Vantrel.Personnel.AllowManualLaborCreation'
  // The customer has "Enabled" for the same key. A question with this site's id gets "Disabled",
  // since "Site" ranks before "Customer"; with another site's id, or none, it gets "Enabled".
  add('Setting', { key, value: 'Disabled', settingTypeId, referencedEntityId: siteId })
}

/** How some people have arranged the client for themselves. */
const addOwnSettings = ({ all, add }: Records, cards: Card[]) => {
  // Stores the value as it is, for settings that are plain words. The variant below writes JSON,
  // which would put quotes around "True".
  const keepText = (firstName: string, key: string, value: string) => {
    const referencedEntityId = all('Person').find((person) => person.firstName === firstName)?.personId
    add('Setting', { key, value, settingTypeId: userSettingType, referencedEntityId })
  }
  const keep = (firstName: string, key: string, value: unknown) => keepText(firstName, key, JSON.stringify(value))

  const menu = menuOf(cards)
  // Spreads the menu entry into a new object, so marking it as a favorite leaves the menu itself
  // alone. A name that is not in the menu would give an entry with nothing but that mark.
  const entry = (name: string) => ({ ...menu.find((entry) => entry.name === name), favorite: true })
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
  // The id and title come after the spread, so they replace those of the menu entry and the screen
  // appears under a name of its own.
  const reports = { ...entry('work-requests-list'), id: 'reports', title: 'What Drivers Report' }
  keep('Theo', 'navigation-favorites', ['my-tasks-list', 'assets-list', 'parts-list'])
  keep('Theo', 'custom-navigation', [{ ...reports, ...made }])
  keep('Theo', 'ordered-navigation', [entry('my-tasks-list'), { ...workshop, ...made }, { ...reports, ...made }])

  // Both cards are 6 wide: the first begins at x 0 and the second at x 6, so they stand side by
  // side without overlapping.
  const place = { y: 0, w: 6, h: 4, parameters: null }
  const dashboard = [
    { name: 'work-orders-list', title: 'Work Orders', x: 0, ...place },
    { name: 'parts-list', title: 'Parts', x: 6, ...place },
  ]
  keep('Alice', 'dashboards', [{ default: true, name: 'Default', cards: dashboard, floats: [] }])

  // Alice tries out how strictly the county could buy.
  keepText('Alice', 'Vantrel.PurchaseReceipt.RequirePurchaseOrder', 'True')
  keepText('Alice', 'Vantrel.Procurement.ReportNameIsOrganizationalUnitName', 'True')
}

/** Whoever may settle something for a site may also leave it to the company again. */
const leaveToWiderScope = (call: Call) => {
  const { records } = call.fleet
  const setting = existing('Setting', call.place.id, call)
  // The right is asked for with the setting at hand, and before the removal, so a refusal leaves
  // the setting in place.
  requireRight(records.kindNamed('Setting'), 'update', setting, call)
  records.remove('Setting', setting.settingId)
  return {}
}

export const settings: Feature = {
  kinds: [
    kind('SettingType', 'settings', 'settingTypes'),
    kind('Setting', 'settings', 'settings', {
      references: referTo('SettingType'),
      // Answers yes or no just for personal settings. For other scopes it gives undefined, as
      // nobody in particular owns those.
      isOwn: ({ settingTypeId, referencedEntityId }, personId) =>
        settingTypeId === userSettingType ? referencedEntityId === personId : undefined,
      fields: { key: text('Key', { required: true }), value: notes('Value') },
    }),
  ],
  cards: [
    plainCard('settings', 'Settings', 'Settings', { section: 'admin', icon: 'settings' }),
    plainCard('navigation-settings', 'Navigation Settings', 'NavigationSettings'),
  ],
  actions: {
    // Screens take the first setting of a key: another person's must not be among them.
    'GET settings/settings/summary': (call) =>
      list(
        'Setting',
        call,
        settingsByScope(call)
          .filter(({ setting, scope }) => scope !== 'User' || setting.referencedEntityId === call.account.personId)
          .map(({ setting }) => setting),
      ),
    'DELETE settings/settings/:id/delete': leaveToWiderScope,
    'GET settings/settings/getapplicable': (call) => {
      const { searchParams } = call.url
      // The scopes that are bound to one place, with the id the address gives for each. A missing
      // parameter is null, which equals no id as text, so settings of that scope then drop out.
      const owner: Record<string, string | null> = {
        Site: searchParams.get('siteId'),
        'Organizational Unit': searchParams.get('ouId'),
      }
      // A setting for a site or unit needs the right key and the right id; one for the customer or
      // the company needs the key alone. Personal settings never apply here.
      const applies = ({ setting, scope }: { setting: Row; scope: string }) =>
        setting.key === searchParams.get('key') &&
        (scope in owner ? String(setting.referencedEntityId) === owner[scope] : scope !== 'User')
      // Taking the first match is enough because the list is sorted by scope. Without a match the
      // answer is undefined.
      return settingsByScope(call).find(applies)?.setting
    },
  },
  // Customer settings go first, since they also create the scopes that the other two steps refer
  // to.
  fill: (records, cards) => {
    addCustomerSettings(records)
    addOwnSettings(records, cards)
    addSiteSettings(records)
  },
}
