/*
 * Follows the commands that make one record out of another: a work request becomes an estimate or
 * a work order, a work order leads to a purchase order, and a task to a purchase requisition. Each
 * test opens its record through the search of a list, presses the command and recognizes the
 * result by the title of the page. Where a record may be converted once only, the test then walks
 * back through the browser history and looks for the missing command on each record that it
 * passes.
 */
import type { Page } from '@playwright/test'
import { choose, expect, pressCommand as press, test } from './client'

const command = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** On a phone, most commands stand there. */
const more = (page: Page) => command(page, 'More')

/**
 * The name serves as search text, as part of the link's name and as a pattern for the title, so it
 * must hold no characters with a special meaning in a regular expression. The wait for the title
 * keeps the caller from pressing a command of the list instead of the record.
 */
async function open(page: Page, list: string, name: string) {
  await page.goto(`/#/mobile/cards/${list}`)
  await page.getByRole('searchbox', { name: 'Search' }).fill(name)
  await page.keyboard.press('Enter')
  await page.getByRole('link', { name }).first().click()
  await expect(page).toHaveTitle(new RegExp(name))
}

/** The commands of the record are there, but none that would make one more of it. */
async function expectNoConversion(page: Page) {
  await expect(command(page, 'Save')).toBeVisible()
  // A count of zero is true at once on a page that is still loading, so the check waits for the
  // Save button and then for a quiet network.
  await page.waitForLoadState('networkidle')
  // isVisible answers at once and does not wait, so it has to come after the waits above. Without
  // this menu, the commands are looked for on the page itself.
  if (await more(page).isVisible()) await more(page).click()
  await expect(page.getByText(/^Create /)).toHaveCount(0)
  await page.keyboard.press('Escape')
}

/**
 * Goes back by one page for each call, so the calls have to name the records in the reverse order
 * of their making.
 */
async function expectConvertedBefore(page: Page, name: RegExp) {
  await page.goBack()
  await expect(page).toHaveTitle(name)
  await expectNoConversion(page)
}

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  // The tests go to another address right away, so the sign-in has to be finished here.
  await expect(page.getByRole('button', { name: 'Profile' })).toBeVisible()
})

test('a work request is estimated, and the estimate becomes a work order', async ({ page }) => {
  await open(page, 'work-requests-list', 'WR-1019')
  await press(page, 'Create Work Estimate')
  await expect(page).toHaveTitle(/^Work Estimate: WE-/)
  await press(page, 'Create Work Order')
  await expect(page).toHaveTitle(/^Work Order: WO-/)
  await expectConvertedBefore(page, /^Work Estimate: WE-/)
  await expectConvertedBefore(page, /WR-1019/)
})

test('an internal work order is made once, though it can not begin at once', async ({ page }) => {
  await open(page, 'work-requests-list', 'WR-1001')
  // Cuts off just the update that follows, so the order is made but can not be started. The
  // request must count as converted all the same, or a second press would make a second order.
  await page.route('**/maintenance/workorders/*/update', (route) => route.abort())
  await press(page, 'Create Internal Work Order')
  await expect(page).toHaveTitle(/^Work Order: WO-/)
  await expect(page.getByText('The new work order is not "In Progress" yet')).toBeVisible()
  await expectConvertedBefore(page, /WR-1001/)
})

test('what has been typed is saved before an order is made of it', async ({ page }) => {
  await open(page, 'work-requests-list', 'WR-1028')
  await page.getByLabel('Description').fill('Only when it is cold')
  // Nobody has pressed Save, so the text can reach the estimate only through the command itself.
  // Going back then shows that the request has kept it, too.
  await press(page, 'Create Work Estimate')
  await expect(page).toHaveTitle(/^Work Estimate: WE-/)
  await expect(page.getByLabel('Description')).toHaveValue('Only when it is cold')
  await page.goBack()
  await expect(page.getByLabel('Description')).toHaveValue('Only when it is cold')
})

test('an external work order goes to a vendor, who gets a purchase order', async ({ page }) => {
  await open(page, 'work-requests-list', 'WR-1010')
  await press(page, 'Create External Work Order')
  await expect(command(page, 'Create')).toBeDisabled()
  await page.getByRole('combobox', { name: 'Vendor Store' }).click()
  // Proves that the options have loaded; on a list that is still empty, the next check would pass
  // for nothing.
  await expect(page.getByRole('option', { name: 'Halvers Tire Lakeside' })).toBeVisible()
  // This store has closed for good.
  await expect(page.getByRole('option', { name: 'Halvers Tire Downtown' })).toHaveCount(0)
  await page.getByRole('option', { name: 'Oakridge Body Shop' }).click()
  await command(page, 'Create').click()
  await expect(page).toHaveTitle(/^Work Order: WO-/)
  await expect(page.getByRole('combobox', { name: 'Type' })).toHaveText('External')
  await press(page, 'Create Purchase Order')
  await expect(page).toHaveTitle(/PO-/)
  await expect(page.getByRole('combobox', { name: 'Vendor Store' })).toHaveText('Oakridge Body Shop')
  await expectConvertedBefore(page, /^Work Order: WO-/)
  await expectConvertedBefore(page, /WR-1010/)
})

test('a task asks for what it needs, from a template', async ({ page }) => {
  await open(page, 'tasks-list', 'Replace the tire')
  await press(page, 'Create Purchase Requisition')
  // The name of a tree item can include those of the items below it, so the last match is the
  // innermost.
  await page.getByRole('treeitem', { name: 'Rush Requisition' }).last().click()
  await command(page, 'Continue').click()
  await expect(page.getByLabel('Notes')).toHaveValue(/^Needed today/)
  await expect(page.getByRole('combobox', { name: 'Task' })).toHaveText(/^\d+ Replace the tire$/)
  await expect(page.getByRole('combobox', { name: 'Work Order' })).toHaveText(/^WO-/)
  await choose(page, 'Storeroom', 'Parts Room')
  // The requisition already shows its task and work order before this, but its PR number is
  // awaited only after the Save.
  await command(page, 'Save').click()
  await expect(page).toHaveTitle(/PR-/)
})
