/*
 * Measures the sign-in, the status pages and a long table of screens with axe, and fails on each
 * WCAG A or AA violation it finds; a last test checks a form at high zoom. A row of the table is a
 * card followed by steps, functions that get the page and do one thing on it. The round tests
 * share the rows out among themselves, load each card afresh, await its steps in order and only
 * then measure. The axe script has to be in the page before that, so it is injected ahead of every
 * load.
 */
import type { Page } from '@playwright/test'
import type { AxeResults } from 'axe-core'
import { expect, logIn, openRecord as findRecord, test } from './client'

/**
 * The result is unknown because clicks, navigations and record searches resolve to different
 * things, and the loop that runs the steps only awaits them.
 */
type Step = (page: Page) => Promise<unknown>

/**
 * Returns a step, so nothing is clicked until the loop passes the page in. With a string the whole
 * name has to match: press('Add') passes over “Add Part”. Playwright ignores exact for a regular
 * expression, so press(/^Move/) takes the first button that begins that way.
 */
const press =
  (name: string | RegExp): Step =>
  (page) =>
    page.getByRole('button', { name, exact: true }).first().click()
/**
 * Without exact the name may be just a part of the label, and without first() two matching boxes
 * make the click fail.
 */
const open =
  (name: string): Step =>
  (page) =>
    page.getByRole('combobox', { name }).click()
/**
 * Takes whatever record the list shows first, so a row that uses it depends on the order of the
 * test data. The imported function of the same name, which looks for a given record, is therefore
 * called findRecord here.
 */
const openRecord: Step = (page) => page.getByRole('listitem').getByRole('link').first().click()
const openTaskOnBrakes: Step = async (page) => {
  await page.getByRole('searchbox', { name: 'Search' }).fill('brake')
  await page.keyboard.press('Enter')
  // The search alone may also find tasks that merely mention brakes. The pattern is
  // case-sensitive: “Replace the brake pads … In Progress” matches, a row that says only “Brake
  // Check” does not.
  await page
    .getByRole('link')
    .filter({ hasText: /brake.*In Progress/ })
    .first()
    .click()
}
const openSlice: Step = (page) => page.getByRole('group', { name: 'Systems' }).getByRole('link').first().click()
const openStockingLevels: Step = (page) =>
  page.getByRole('region', { name: 'Stocking Levels' }).getByRole('gridcell').first().click()
/**
 * Looked up by number, not by place, so that a later step such as press(/^BW-77/) meets the same
 * part whatever the order of the list.
 */
const openOilFilter: Step = (page) => findRecord(page, 'Parts', 'OF-1040')
const openApprovedRequisition: Step = (page) => findRecord(page, 'Purchase Requisitions', 'PR-3102')
const openOrderWithTasks: Step = (page) => findRecord(page, 'Purchase Orders', 'PO-7403')
const openMonth: Step = (page) => page.getByRole('gridcell').first().click()
const openTruckService: Step = (page) => findRecord(page, 'Vendor Stores', 'Oakridge Truck Service')
const openImportDefinition: Step = async (page) => {
  await page.getByRole('tab', { name: 'Import Definitions' }).click()
  await page.getByRole('gridcell', { name: 'Tollgate Fuel Cards' }).click()
}
/** The page of a work request has no card. */
const openRequestPage: Step = (page) => page.goto(`/#/mobile/work-requests/${btoa('{"contentId":94}')}`)
/** The second one belongs to an asset whose intervals have been started. */
const openAssetPm: Step = (page) => page.goto(`/#/mobile/cards/asset-pm-assignment-details/${btoa('{"contentId":2}')}`)
/**
 * The last segment is a small JSON object in base64 that says which record to show. Coming from a
 * card, only the part after the # changes, so the page moves on without loading again. A failure
 * is still reported under the card at the start of the row.
 */
const openFuelUsage: Step = (page) => page.goto(`/#/mobile/cards/fuel-usage-details/${btoa('{"contentId":1}')}`)
const openManager: Step = (page) => findRecord(page, 'People', 'Okafor')
const openFirstRow: Step = (page) => page.getByRole('gridcell').first().click()

/**
 * The buttons for rules, custom fields and templates are pressed after this step, so the tab has
 * to be open by its end.
 */
const openAssetSettings: Step = async (page) => {
  await page.goto(`/#/mobile/cards/entity-settings/${btoa('{"contentId":1}')}`)
  await page.getByRole('tab', { name: 'Specification Details' }).click()
}

/** Each screen by its card, and the way from there to what it shows only when asked. */
const screens: [card: string, ...way: Step[]][] = [
  ['today'],
  ['assets-list', press('Menu')],
  ['assets-list', press(/^Profile/)],
  ['assets-list', press('Timeclock')],
  ['assets-list', press('Filter')],
  ['assets-list', openRecord],
  ['assets-list', press('Add Work Request'), press('Continue')],
  ['assets-list', press('Start New Inspection')],
  ['assets-list', press('Add Meter Reading')],
  ['assets-list', openRecord, press('Replace Device')],
  ['assets-list', openRecord, press('Add Meter Association')],
  ['fuel-and-meter-spreadsheet', press('Import')],
  ['fuel-and-meter-spreadsheet', press('Import'), openImportDefinition, press('Add Field Mapping')],
  ['meters-list', openRecord],
  ['assets-list', openFuelUsage],
  ['inspections-list', openRecord],
  ['driver-assignment-details'],
  ['operational-hour-segment-details'],
  ['asset-warranty-details'],
  ['workorderanalytics-list', press('Work History Details Panel')],
  ['part-inventory-list', openRecord, press('Add Location')],
  ['work-orders-list', openRecord],
  ['work-order-workboard'],
  ['work-order-workboard', press(/^Move/)],
  ['work-orders-list', press('Export')],
  ['purchase-order-workboard'],
  ['purchase-order-workboard', press('Move PR-3104'), press('Move to On Order/In Process')],
  ['work-order-reports-list', openRecord],
  ['purchase-order-reports-list', openRecord],
  ['work-estimates-list', openRecord],
  ['work-requests-list', press('Add')],
  ['campaigns-list', openRecord],
  ['interactive-lists-list', openRecord],
  ['pm-intervals-list', openRecord],
  ['pm-tree'],
  ['assets-list', openAssetPm, press(/^Tires and Brakes/)],
  ['standard-repairs-list', openRecord, press('Add PM Interval Group')],
  ['part-stores-list', openRecord, press('Count')],
  ['purchase-receipts-list', openRecord],
  ['parts-list', openOilFilter, press('Add Part')],
  ['parts-list', openOilFilter, press(/^BW-77/)],
  ['part-inventory-list', openRecord],
  ['work-requests-list', openRequestPage, press(/brake pads/), press(/Brake Check/)],
  ['work-requests-list', openRecord],
  ['entities-list', openAssetSettings, press('Add Rule')],
  ['entities-list', openAssetSettings, press('Add Custom Field')],
  ['entities-list', openAssetSettings, press('Add Template')],
  ['work-requests-list', openRecord, press('Create External Work Order')],
  ['tasks-list', openRecord],
  ['tasks-list', openTaskOnBrakes, press(/^Brake Check In Progress/), press(/^Parking Brake Not Started/)],
  ['tasks-list', openRecord, press('Add Part Used')],
  ['task-time-segment-details'],
  ['financial-transactions-list', openRecord],
  ['accounting-month-end', openMonth],
  ['post-recurring-costs'],
  ['allocated-costs-list', openRecord, press('Choose Assets')],
  ['vendor-stores-list', openTruckService],
  ['vehicleintakes-list', openRecord, open('Condition')],
  ['vehicle-intake-details', press('Save')],
  ['quantities-on-hand-list', press('Part Adjustment Form')],
  ['quantities-on-hand-list', openRecord],
  ['part-transfer', press('Transfer')],
  ['part-stores-list', openRecord],
  ['purchase-requisitions-list', openRecord],
  ['purchase-requisition-item-details'],
  ['part-stores-list', openRecord, press('Add Part'), press('Save')],
  ['purchase-requisitions-list', openApprovedRequisition, press('Create Purchase Order')],
  ['meter-readings-list', openRecord, press('Delete')],
  ['queries-list', openRecord],
  ['notification-recipients-list', openRecord],
  ['vmrs-codes', openRecord],
  ['vmrs-codes', press('Add')],
  ['security-groups-list', openFirstRow, press('Add User')],
  ['auditing-events-list', openRecord],
  ['create-new-message'],
  ['navigation-settings', press('Move Assets')],
  ['settings', press('Open Notification Settings')],
  ['customer-settings'],
  ['sites-list', openRecord],
  ['fees-list', openRecord],
  ['currencies-list', openRecord],
  ['fleet-charts'],
  ['asset-cost-summary'],
  ['asset-cost-summary', press('Configure')],
  ['fleet-cost-summary', openSlice],
  ['pm-compliance'],
]
/**
 * Appended after the shared rows, so those keep their index, and with it their round, on a phone
 * and on a desktop alike.
 */
const desktopScreens: typeof screens = [
  ['fuel-and-meter-spreadsheet', press('Save')],
  ['fluid-usage-list', openFirstRow],
  ['assets-list', openManager],
  ['assets-list', openManager, press('Add Security Group')],
  ['purchase-orders-list', openOrderWithTasks, press('Receive Parts')],
  ['asset-costs-list', press('Filter'), press('Add Filter')],
  ['asset-costs-list', press('Summary')],
  ['part-stores-list', openRecord, openStockingLevels, press('Monthly')],
]

/** What breaks WCAG 2.2, A or AA, once the page has come to rest. */
async function findFaults(page: Page) {
  // axe judges the document as it stands at that moment. Measured too early, it would judge
  // placeholders and miss the content that replaces them.
  await page.waitForLoadState('networkidle')
  // Only visible markers count, since a hidden one may stay in the document. The expectation
  // retries until none is left.
  await expect(page.locator('[aria-label=Loading], [aria-busy=true]').filter({ visible: true })).toHaveCount(0)
  // The expression is passed as a string because axe exists only in the browser, as a global of
  // the injected script.
  const { violations } = await page.evaluate<AxeResults>(
    `axe.run({ runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'], reporter: 'no-passes' })`,
  )
  // One line for each element, not for each rule: a rule broken by two buttons gives two strings,
  // each with the HTML to look for. No violations give an empty list, which is what the tests
  // compare with.
  return violations.flatMap(({ help, nodes }) => nodes.map(({ html }) => `${help}: ${html}`))
}

// An init script runs again on each navigation, so axe survives the reloads between screens. The
// path is relative to the directory the tests are started from.
test.beforeEach(({ page }) => page.addInitScript({ path: 'node_modules/axe-core/axe.min.js' }))

test('the sign-in leaves nobody out', async ({ page }) => {
  await page.goto('/')
  await expect(logIn(page)).toBeVisible()
  expect(await findFaults(page)).toEqual([])
})

test('the status pages leave nobody out', async ({ page, client }) => {
  // One answer is held back for 2.5 seconds and another fails, so the page is measured with a
  // service shown as down.
  await client.behave({ slow: { 'settings/health': 2_500 }, fail: { 'assets/health': 503 } })
  await page.goto(`${client.origin}/health-check/`)
  await expect(page.getByRole('img', { name: 'Down' })).toBeVisible()
  expect(await findFaults(page)).toEqual([])

  await page.goto(`${client.origin}/health/?error=server_error`)
  await expect(page.getByRole('alert')).toHaveText('The sign-in was refused.')
  expect(await findFaults(page)).toEqual([])
  // The failure set above still applies here, so the results are measured with it as well.
  await page.getByRole('button', { name: 'Try again' }).click()
  await page.getByRole('link', { name: 'Alice' }).click()
  await expect(page.getByRole('heading', { name: 'Results' })).toBeVisible()
  expect(await findFaults(page)).toEqual([])
})

/** Side by side, the screens take a fraction of the time. */
const rounds = ['first', 'second', 'third', 'fourth']
// Each name becomes a test of its own. The number of names is also the divisor below, so a fifth
// name would deal the rows out anew without further changes. They run side by side only if
// Playwright is configured to run the tests of a file in parallel.
for (const [round, name] of rounds.entries()) {
  test(`no screen leaves anybody out, ${name} round`, async ({ page, client, isMobile }) => {
    // Triples the time limit, as one test goes through about a quarter of the table.
    test.slow()
    // What lies further down loads once it comes into view.
    await page.setViewportSize({ width: page.viewportSize()?.width ?? 0, height: 8000 })
    await page.goto('/')
    await client.signIn('Alice')
    // The sign-in has to be through before the address is swapped and the page reloaded.
    await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible()

    const all = isMobile ? screens : [...screens, ...desktopScreens]
    // The first round takes the indexes 0, 4, 8 and so on: “today”, the filter of the assets,
    // their meter reading. The second takes 1, 5, 9.
    for (const [card, ...way] of all.filter((_, index) => index % rounds.length === round)) {
      // The screen before must not begin to show it.
      await page.evaluate((address) => history.replaceState(null, '', address), `#/mobile/cards/${card}`)
      // replaceState changes the address without telling the page, so nothing moves until this
      // reload. It also clears away dialogs and half-filled forms of the row before.
      await page.reload()
      for (const step of way) await step(page)
      // A soft expectation notes the failure and goes on, so one bad screen does not hide those
      // after it. A step that cannot find its button still ends the round.
      expect.soft(await findFaults(page), card).toEqual([])
    }
  })
}

test('at 400 % zoom a form has the page to itself', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'A phone only enlarges what it shows.')
  // A window of 1280 by 800 at 400 % has room for 320 by 200 CSS pixels.
  await page.setViewportSize({ width: 320, height: 200 })
  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Alice')
  await openRecord(page)
  await page.getByLabel('License Plate').click()
  // Not in the viewport means that not even an edge of the button shows.
  await expect(page.getByRole('button', { name: 'Back' })).not.toBeInViewport()
  await expect(page.getByRole('button', { name: 'Save' })).not.toBeInViewport()
  // A click would scroll the button into view first. The key press only needs the focus, as for
  // somebody who works by keyboard.
  await page.getByRole('button', { name: 'Save' }).press('Enter')
  await expect(page.getByText('Saved successfully')).toBeInViewport({ ratio: 1 })
})
