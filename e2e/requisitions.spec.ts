/*
 * Fills in purchase requisitions and checks how their fields depend on one another. In the first
 * test quantity, price and total of a line are kept in agreement and add up to the total cost; in
 * the second the type and the disposition decide which lookups are locked and whether lines can be
 * added. Both start from a template through startNew, after beforeEach has signed Maya in, and
 * addLine hands back the new line so that enter and expectAmounts can work within it.
 */
import type { Locator, Page } from '@playwright/test'
import { choose, expect, openFromMenu, press, save, saveRecord, showBlock, test } from './client'

/**
 * Without exact, a name would also match longer labels that contain it.
 */
const lookUp = (page: Page, name: string) => page.getByRole('combobox', { name, exact: true })

async function startNew(page: Page, template: string) {
  await openFromMenu(page, 'Purchase Requisitions')
  await press(page, 'Add')
  // Names match by substring here, so an entry further up in the tree can match as well; the last
  // one is taken.
  await page.getByRole('treeitem', { name: template }).last().click()
  await press(page, 'Continue')
}

/** Key by key, as people do, and on to the next field. */
async function enter(line: Locator, field: string, amount: string) {
  const box = line.getByLabel(field)
  await box.clear()
  // Unlike fill, this sends a key event for each character, so amounts that are half typed, such
  // as 45. on the way to 45.5, pass through the calculation too.
  await box.pressSequentially(amount)
  await box.press('Tab')
}

async function expectAmounts(line: Locator, quantity: string, price: string, total: string) {
  await expect(line.getByLabel('Quantity')).toHaveValue(quantity)
  await expect(line.getByLabel('Price')).toHaveValue(price)
  await expect(line.getByLabel('Total')).toHaveValue(total)
}

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
})

async function addLine(page: Page, part: string) {
  const lines = page.locator('.child')
  // Must be counted before the line is added: with two lines there, nth(2) is the third, which
  // exists only after the click. A count taken afterwards would point past it.
  const line = lines.nth(await lines.count())
  await press(page, 'Add Purchase Requisition Part')
  await line.getByRole('combobox', { name: 'Part' }).click()
  await page.getByRole('option', { name: part }).first().click()
  return line
}

const expectLocked = (field: Locator) => expect(field).toHaveAttribute('aria-readonly', 'true')
/**
 * An open field lacks the attribute altogether, so even a value of false would fail here.
 */
const expectOpen = (field: Locator) => expect(field).not.toHaveAttribute('aria-readonly')

test('three parts are asked for: quantity, price and total agree whichever is entered, also for half a gallon', async ({
  page,
}) => {
  await startNew(page, 'Purchase Requisition')
  await expect(lookUp(page, 'Type')).toHaveText('Parts')
  await choose(page, 'Storeroom', 'Parts Room')

  const filters = await addLine(page, 'OF-1040')
  await enter(filters, 'Quantity', '4')
  await enter(filters, 'Total', '100')
  // The total was entered last, so the price gives way: 100 / 4 = 25.
  await expectAmounts(filters, '4', '$25.00', '$100.00')
  await enter(filters, 'Quantity', '5')
  // The entered total still holds when the quantity changes: 100 / 5 = 20. For the pads, where a
  // price is entered instead, the total is what follows: 2 * 45.50 = 91.
  await expectAmounts(filters, '5', '$20.00', '$100.00')

  const pads = await addLine(page, 'BPS-1074')
  await enter(pads, 'Quantity', '2')
  await enter(pads, 'Price', '45.5')
  await expectAmounts(pads, '2', '$45.50', '$91.00')

  const coolant = await addLine(page, 'C-1227')
  await enter(coolant, 'Price', '30')
  await enter(coolant, 'Quantity', '0.5')
  await expectAmounts(coolant, '0.5', '$30.00', '$15.00')
  await saveRecord(page)
  // The three lines together: 100 + 91 + 15 = 206.
  await expect(page.getByLabel('Total Cost')).toHaveValue('$206.00')

  const lines = await showBlock(page, 'Parts')
  await expect(lines.getByRole('listitem')).toHaveCount(3)
  await lines.getByRole('button', { name: 'Add' }).click()
  await expectLocked(lookUp(page, 'Purchase Requisition'))
  await choose(page, 'Part', 'BD-1091')
  // The part has a page of its own here, so the whole body is passed as the line.
  await enter(page.locator('body'), 'Quantity', '3')
  await page.getByLabel('Price').fill('7')
  // The field still has the focus.
  await saveRecord(page)
  await expectAmounts(page.locator('body'), '3', '$7.00', '$21.00')
  await enter(page.locator('body'), 'Total', '24')
  await saveRecord(page)
  await page.getByRole('button', { name: 'Back' }).click()
  // The total of 24 replaced the 21 from 3 * 7, and the requisition adds it to the other lines:
  // 206 + 24 = 230.
  await expect(page.getByLabel('Total Cost')).toHaveValue('$230.00')
  await showBlock(page, 'Parts')
  await expect(lines.getByRole('listitem')).toHaveCount(4)
})

test('for services it needs no storeroom and takes no lines, and once approved it waits for its order', async ({
  page,
}) => {
  await startNew(page, 'Services Requisition')
  const addPart = page.getByRole('button', { name: 'Add Purchase Requisition Part' })
  await expect(lookUp(page, 'Type')).toHaveText('Services')
  await expectLocked(lookUp(page, 'Storeroom'))
  await expect(addPart).toBeHidden()

  await choose(page, 'Type', 'Parts')
  await expectOpen(lookUp(page, 'Storeroom'))
  await addLine(page, 'OF-1040')
  await save(page)
  // The line has a part but no amounts, so the save is refused as long as the type is Parts. As
  // Services the same form can be saved, so the unfinished line must no longer count.
  await expect(page.getByText('Please resolve all errors')).toBeVisible()
  await choose(page, 'Type', 'Services')
  await expect(addPart).toBeHidden()
  await expectOpen(lookUp(page, 'Purchase Order'))
  await saveRecord(page)
  await expectLocked(lookUp(page, 'Closed By'))

  // Approval turns the two lookups round: Closed By opens, and Purchase Order, open until now, is
  // locked.
  await choose(page, 'Disposition', 'Approved')
  await expectOpen(lookUp(page, 'Closed By'))
  await expectLocked(lookUp(page, 'Purchase Order'))
  // Going back to Parts brings the block of lines into play again, where the OF-1040 given up
  // earlier must not turn up.
  await choose(page, 'Type', 'Parts')
  await choose(page, 'Storeroom', 'Parts Room')
  await saveRecord(page)
  await expectLocked(lookUp(page, 'Purchase Order'))
  // The part was entered for another type.
  await expect(await showBlock(page, 'Parts')).toContainText('No items to display.')
})
