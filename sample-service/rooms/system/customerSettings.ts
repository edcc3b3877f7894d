/*
 * Builds the card on which administrators find the settings for everybody, as a row of sections.
 * Each section is a function that waits for the kinds: `form` turns titled fields into a schema,
 * and `list` borrows the view of a list card. The card calls them all when its own view is asked
 * for, and their order in `sections` is the order of the views.
 */
import { type Card, listCard, plainCard } from '../../definitions/card.ts'
import { schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import { type Field, field, type Kind, kind, lookUp, number, text, yesNo } from '../../definitions/kind.ts'

/**
 * Each name is both the stored value and the shown one, so 2 becomes { name: 2 }. The choice
 * cannot be emptied.
 */
const options = (names: (string | number)[]) => ({
  data: names.map((name) => ({ name })),
  valueName: 'name',
  displayValueName: 'name',
  clearable: false,
})
const choice = (title: string, names: (string | number)[]) =>
  field('InputDropDown', 'string', { control: options(names) })(title)
const buttons = (title: string, data: string[]) => field('InputButtonGroup', 'string', { control: { data } })(title)

/**
 * The kind is made for its schema alone and is not among the feature's kinds. The keys of `fields`
 * are the keys of the settings, so renaming one points its input at another setting.
 */
const form =
  (title: string, fields: Record<string, Field>, name = 'content-form') =>
  (kinds: Kind[]) => ({ name, title, schema: schemaOf(kind(title, 'settings', 'settings', { fields }), kinds) })

/**
 * Only the view of the list card is used, and `name` comes after the spread so that it replaces
 * the card's own.
 */
const list =
  (title: string, lists: string, orderBy: string) =>
  (kinds: Kind[]): object => ({
    ...listCard({ name: title, title, for: [], lists, orderBy }).view(kinds),
    name: 'content-list',
  })

/** Each with the fields that settle it, by the keys of the settings. */
const sections = [
  form('General', { 'Vantrel.Customer.CompanyName': text('Company Name') }),
  form('Maintenance', {
    'Vantrel.Maintenance.ApprovalProcessRequired': yesNo('Work Orders Need Approval'),
    'Vantrel.Maintenance.ScheduleProcessRequired': yesNo('Work Orders Are Scheduled'),
    'Vantrel.Maintenance.ReviewProcessRequired': yesNo('Work Orders Are Reviewed'),
    'Vantrel.Maintenance.TaskFailureCodeRequired': yesNo('Failure Code?'),
    'Vantrel.Maintenance.WorkAccomplishedCode': yesNo('Work Accomplished Code?'),
  }),
  form('Inventory', {
    'Vantrel.Inventory.PartPricingDecimalPlaces': choice('Decimal Places of Prices', [2, 3, 4, 5, 6]),
    'Vantrel.Inventory.PartPricingMethod': choice('Pricing Method', ['FIFO', 'Average']),
  }),
  form('Personnel', {
    'Vantrel.Personnel.AllowManualLaborCreation': choice('Clocking In and Out', ['Enabled', 'Disabled']),
    'Vantrel.Personnel.MaximumWorkweek': number('Hours in a Week at Most'),
    'Vantrel.Personnel.DefaultLaborActivityId': lookUp('First Activity of a Day', 'LaborActivity'),
  }),
  form(
    'Accounting',
    {
      'Vantrel.Accounting.FirstDayOfWeek': buttons('First Day of Week', ['Sunday', 'Monday']),
      'Vantrel.Accounting.GracePeriodValue': number('Days of Grace'),
      'Vantrel.Accounting.AllowModifyTransactionsDuringGracePeriod': yesNo('Changes in Days of Grace'),
    },
    'AccountingSettings',
  ),
  list('Organizational Units', 'OrganizationalUnit', 'organizationalUnitName'),
]

const card: Card = {
  ...plainCard('customer-settings', 'Customer Settings', 'Settings', {
    for: ['administrator'],
    section: 'admin',
    icon: 'settings',
  }),
  // Replaces the view that `plainCard` brings, so it must stay below the spread.
  view: (kinds) => ({
    name: 'Settings',
    title: 'Customer Settings',
    type: 'NONE',
    views: sections.map((section) => section(kinds)),
  }),
}

/** What an administrator settles for everybody. */
export const customerSettings: Feature = { cards: [card] }
