/*
 * These tests look at one part as it lies in one storeroom: the fleet's own notes on it, its
 * status and what it has cost. Each starts with Piotr signed in and opens the stock record by the
 * name of the part. Values that were saved are read again after a reload or on reopening the
 * record, so that what is checked isn't just what was left in the form.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openRecord, saveRecord, showBlock, test } from './client'

/** After a reload everything comes from the service. */
async function expectFields(page: Page, fields: Record<string, string>) {
  await page.reload()
  for (const [name, value] of Object.entries(fields)) await expect(page.getByLabel(name)).toHaveValue(value)
}

const openStock = (page: Page, part: string) => openRecord(page, 'Part Inventory', part)

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
})

test('what the fleet notes about a part in its storeroom is set, changed and cleared', async ({ page }) => {
  await openStock(page, 'Battery, Light Duty')
  await page.getByLabel('Bin Color').fill('Green')
  await page.getByLabel('Case Size').fill('12')
  await saveRecord(page)
  // Both fields started out in one save. The steps below clear one while the other changes, so an
  // empty value has to be stored without touching its neighbour.
  await expectFields(page, { 'Bin Color': 'Green', 'Case Size': '12' })

  await page.getByLabel('Bin Color').fill('')
  await saveRecord(page)
  // What is gone can't be deleted again.
  await page.getByLabel('Case Size').fill('6')
  await saveRecord(page)
  await expectFields(page, { 'Bin Color': '', 'Case Size': '6' })
})

test('a warning says that parts which are still there can’t become inactive', async ({ page }) => {
  await openStock(page, 'Battery, Light Duty')
  await page.getByRole('combobox', { name: 'Status', exact: true }).click()
  await page.getByRole('option', { name: 'Inactive' }).click()
  // Nothing has been saved at this point: choosing the status is enough to bring up the warning.
  await expect(
    page.getByText('Cannot set Battery, Light Duty to Inactive while quantity is greater than 0 (zero).'),
  ).toBeVisible()
})

test('what the parts in a storeroom have cost follows their quantity', async ({ page }) => {
  const screw = 'Hex Screw M5 x 16'
  const total = page.getByRole('region', { name: 'Cost Breakdown' }).getByLabel('LIFO Total')
  /** The block loads once it comes into sight. */
  async function readTotal() {
    await openStock(page, screw)
    await showBlock(page, 'Cost Breakdown')
    // The value is read only once, so this waits until an amount stands there. The leading dollar
    // sign is then cut off, which makes "$4.45" the number 4.45.
    await expect(total).toHaveValue(/^\$/)
    return Number((await total.inputValue()).slice(1))
  }
  const before = await readTotal()
  await expect(page.getByLabel('Quantity')).toHaveValue('89')

  await openRecord(page, 'Quantities on Hand', screw)
  // 178 is twice the 89 seen above, which is why the total is expected to double.
  await page.getByRole('textbox', { name: 'Quantity' }).fill('178')
  await choose(page, 'Reason', 'Lost')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Saved successfully.')).toBeVisible()
  // Amounts are shown rounded, and doubling also doubles the rounding error. One decimal place
  // lets the two differ by less than 0.05.
  expect(await readTotal()).toBeCloseTo(before * 2, 1)
})
