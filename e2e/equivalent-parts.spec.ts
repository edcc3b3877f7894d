/*
 * Checks how parts are tied to each other: a battery to its core, and oil filters to their
 * equivalents. Ties are stored by commands of their own, apart from the Save of the part, so the
 * second test types a price first and watches what becomes of it while ties are added, changed and
 * removed. Both tests begin signed in as Piotr.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openRecord, saveRecord, showBlock, test } from './client'

/** The list loads once it comes into sight. */
async function scrollToEquivalents(page: Page) {
  await showBlock(page, 'Equivalent Parts')
  await expect(page.getByRole('button', { name: 'Add Part', exact: true })).toBeVisible()
}

/**
 * Takes just the titles within the buttons, so that the lists can be compared as plain part
 * numbers, in order.
 */
const equivalents = (page: Page) =>
  page.getByRole('list', { name: 'Equivalent Parts' }).getByRole('button').locator('.title')

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
})

test('a part shows its core, which shows what it is the core of', async ({ page }) => {
  await openRecord(page, 'Parts', 'B-1142')
  const core = page.getByRole('combobox', { name: 'Core Part' })
  await expect(core).toHaveText(/Battery Core, Light Duty/)
  await expect(page.getByRole('combobox', { name: 'Core Of' })).toBeHidden()
  // A Save that has nothing to do with the core must leave it in place.
  await page.getByLabel('List Price').fill('139')
  await saveRecord(page)
  await expect(core).toHaveText(/Battery Core, Light Duty/)
  await page.getByRole('button', { name: /^Open .*Battery Core/ }).click()
  await expect(page.getByRole('combobox', { name: 'Core Of' })).toHaveText(/Battery, Light Duty/)
  await expect(page.getByRole('combobox', { name: 'Core Part' })).toBeHidden()
})

test('equivalents are tied, replaced and removed, and what is typed meanwhile stays unsaved', async ({ page }) => {
  await openRecord(page, 'Parts', 'Oil Filter, Heavy Duty')
  await page.getByLabel('List Price').fill('17.5')
  await scrollToEquivalents(page)
  await expect(page.getByText('No items to display.')).toBeVisible()
  await page.getByRole('button', { name: 'Add Part', exact: true }).click()
  await choose(page, 'Choose Equivalent Part', 'OF-1040')
  // Looks for Save inside this region, because it must store the tie and not the part with its
  // typed price.
  await page.getByRole('region', { name: 'Add New Equivalent Part' }).getByRole('button', { name: 'Save' }).click()

  // The part has come into the group that the other one had.
  await expect(equivalents(page)).toHaveText(['OF-1040', 'BW-77'])
  // The 17.5 typed above is still there, now written as an amount.
  await expect(page.getByLabel('List Price')).toHaveValue('$17.50')
  await page.getByRole('button', { name: /BW-77/ }).click()
  // Gives up the typed price, which is why the stored $16.80 is back further down.
  await page.getByRole('button', { name: 'Leave' }).click()
  await expect(page.getByRole('heading', { name: 'Update Equivalent Part' })).toBeVisible()
  await page.getByRole('button', { name: 'Remove Equivalent Part' }).click()
  await expect(page.getByText('Equivalent Part removed successfully')).toBeVisible()
  await page.getByRole('button', { name: 'Back' }).click()

  await scrollToEquivalents(page)
  await expect(page.getByLabel('List Price')).toHaveValue('$16.80')
  await page.getByRole('button', { name: /OF-1040/ }).click()
  await choose(page, 'Update Equivalent Part', 'BW-77')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Equivalent Part updated successfully')).toBeVisible()
  await scrollToEquivalents(page)
  // BW-77 has taken the place of OF-1040 and does not stand beside it. An array here checks the
  // number of titles and their order, too.
  await expect(equivalents(page)).toHaveText(['BW-77'])
})
