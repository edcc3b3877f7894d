/*
 * Lets two people change one record from pages that were both loaded before either saved, and
 * checks that the later save keeps what the earlier one stored. Entering a count and saving it are
 * separate helpers, so that a colleague's save can fall between them.
 */
import type { Page } from '@playwright/test'
import { expect, openRecord, saveRecord, showBlock, test } from './client'

const counted = (page: Page, part: string) => page.getByLabel(`New quantity of ${part}`)

/**
 * With no quantities it only opens the fields, which is how the stored numbers are read back.
 */
async function count(page: Page, quantities: Record<string, string>) {
  await page.getByRole('button', { name: 'Count', exact: true }).click()
  for (const [part, quantity] of Object.entries(quantities)) await counted(page, part).fill(quantity)
}

async function saveCount(page: Page) {
  await page.getByRole('button', { name: 'Adjust Stock' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()
}

test('two people count one storeroom, and neither undoes what the other has counted', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openRecord(page, 'Storerooms', 'Small Parts Store')
  await count(page, { 'ZAH-1000': '7', 'ZAH-1005': '8' })
  const maya = await client.invite('Maya', page.url())
  await count(maya, { 'ZAH-1005': '9', 'ZAH-1010': '10' })
  await saveCount(maya)

  // This first press does not save: it reveals that Maya has changed a part to 9 meanwhile. The
  // press in saveCount then confirms the 8. Her 10 for a part that was not counted here stays.
  await page.getByRole('button', { name: 'Adjust Stock' }).click()
  await expect(page.getByText('ZAH-1005 (now “9”)')).toBeVisible()
  await saveCount(page)
  await count(page, {})
  for (const [part, quantity] of Object.entries({ 'ZAH-1000': '7', 'ZAH-1005': '8', 'ZAH-1010': '10' })) {
    await expect(counted(page, part)).toHaveValue(quantity)
  }

  // Theo may look at what is there, but not count it.
  const theo = await client.invite('Theo', page.url())
  await expect(theo.getByRole('region', { name: 'Parts on Hand' }).getByText('ZAH-1000')).toBeVisible()
  await expect(theo.getByRole('button', { name: 'Count' })).toHaveCount(0)
})

test('one enters the price of a line and one its quantity, and its total follows from both', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openRecord(page, 'Purchase Requisitions', 'PR-3102')
  await (await showBlock(page, 'Parts')).getByRole('link', { name: 'BPS-1074' }).click()
  await page.getByLabel('Quantity').fill('10')
  const maya = await client.invite('Maya', page.url())
  await maya.getByLabel('Price').fill('50')
  await saveRecord(maya)
  // This page was loaded before the price was changed, and must not put the old one back. The
  // total takes one number from each person: 10 times 50.00 is 500.00.
  await saveRecord(page)
  await page.reload()
  for (const [field, value] of Object.entries({ Quantity: '10', Price: '$50.00', Total: '$500.00' })) {
    await expect(page.getByLabel(field)).toHaveValue(value)
  }
})
