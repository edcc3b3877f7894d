import type { Page } from '@playwright/test'
import { expect, openFound, openFromMenu, test } from './client'

async function save(page: Page) {
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()
  // The next one must not be taken for it.
  await page.getByRole('button', { name: 'Close' }).click()
  await expect(page.getByText('Saved successfully')).toBeHidden()
}

/** After a reload everything comes from the service. */
async function expectFields(page: Page, fields: Record<string, string>) {
  await page.reload()
  for (const [name, value] of Object.entries(fields)) await expect(page.getByLabel(name)).toHaveValue(value)
}

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openFromMenu(page, 'Part Inventory')
  await openFound(page, 'Battery, Light Duty')
})

test('what the fleet notes about a part in its storeroom is set, changed and cleared', async ({ page }) => {
  await page.getByLabel('Bin Color').fill('Green')
  await page.getByLabel('Case Size').fill('12')
  await save(page)
  await expectFields(page, { 'Bin Color': 'Green', 'Case Size': '12' })

  await page.getByLabel('Bin Color').fill('')
  await save(page)
  // What is gone can't be deleted again.
  await page.getByLabel('Case Size').fill('6')
  await save(page)
  await expectFields(page, { 'Bin Color': '', 'Case Size': '6' })
})

test('a warning says that parts which are still there can’t become inactive', async ({ page }) => {
  await page.getByRole('combobox', { name: 'Status', exact: true }).click()
  await page.getByRole('option', { name: 'Inactive' }).click()
  await expect(
    page.getByText('Cannot set Battery, Light Duty to Inactive while quantity is greater than 0 (zero).'),
  ).toBeVisible()
})
