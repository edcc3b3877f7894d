/*
 * A parts clerk corrects quantities and moves parts between storerooms, and the lists must show
 * the right numbers afterwards. Each test begins signed in, through the shared hook. Helpers find
 * the rows of a part, bring the transfer form into view and check that a transfer has emptied it.
 * Failures are provoked along the way, to see that they change no stock and lose no typed value.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openFromMenu, press, showBlock, test } from './client'

async function search(page: Page, text: string) {
  await page.getByRole('searchbox').fill(text)
  await page.getByRole('searchbox').press('Enter')
}

async function findOnShelves(page: Page, text: string) {
  await openFromMenu(page, 'Quantities on Hand')
  await search(page, text)
  // A locator is looked up anew at each use, so the same row can be checked again after every
  // save.
  return page.getByRole('listitem').filter({ hasText: text })
}

/** What stands below a form loads once it comes into sight. */
async function scrollToTransfer(page: Page) {
  await showBlock(page, 'Part Transfer')
  return page.getByRole('region', { name: 'Part Transfer' })
}

/** The form is empty for the next one. */
async function expectTransferred(page: Page) {
  // Messages of earlier transfers may still be on screen, and the newest is the last.
  await expect(page.getByText('Transferred successfully').last()).toBeVisible()
  // The storerooms chosen in these tests all have 'Yard' in their names, so its absence means that
  // the field is empty again.
  await expect(page.getByRole('combobox', { name: 'To Storeroom' })).not.toHaveText(/Yard/)
  await expect(page.getByText('Required', { exact: true })).toHaveCount(0)
}

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
})

test('a quantity is corrected from the row of a list and on its card, with one movement however often Save is pressed', async ({
  page,
  client,
}) => {
  const row = await findOnShelves(page, 'Hex Screw M5 x 16')
  await expect(row).toHaveCount(1)
  await expect(row).toContainText('89')

  await row.getByRole('button', { name: 'Part Adjustment Form' }).click()
  const window = page.getByRole('dialog', { name: 'Part Adjustment Form' })
  await window.getByRole('textbox', { name: 'Quantity' }).fill('88')
  // Reason and account are still missing, and the window has to stay open to take them.
  await press(page, 'Save')
  await expect(page.getByText('Please resolve all errors before saving')).toBeVisible()
  await choose(page, 'Reason', 'Damaged')
  await choose(page, 'GL Account', '5190 Inventory Shrinkage')

  // The movement is there already; only its line is missing.
  await client.behave({ fail: { 'inventory/inventorytransactiondetails': 500 } })
  await press(page, 'Save')
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  // Half of a correction must not count: the row keeps 89 until the line is stored, too.
  await expect(row).toContainText('89')
  // The delay keeps the first save under way while the second click of the double click arrives.
  await client.behave({ delay: 300 })
  await window.getByRole('button', { name: 'Save' }).dblclick()
  await expect(page.getByText('Saved successfully.')).toBeVisible()
  await client.behave()
  await expect(window).toBeHidden()
  // From 89, one movement leads to 88; the same one counted twice would leave 87.
  await expect(row).toContainText('88')

  await row.getByRole('link').click()
  await page.getByRole('textbox', { name: 'Quantity' }).fill('87')
  await choose(page, 'Reason', 'Lost')
  await press(page, 'Save')
  await expect(row).toContainText('87')
})

test('parts are transferred from a part, from a storeroom and from the menu, and what is refused stays typed', async ({
  page,
}) => {
  await openFromMenu(page, 'Parts')
  await search(page, 'Battery, Light Duty')
  await page.getByRole('link', { name: 'Battery, Light Duty' }).click()
  const onPart = await scrollToTransfer(page)
  await choose(page, 'From Storeroom', 'Parts Room Harbor Street Yard')
  await choose(page, 'To Storeroom', 'Service Truck Harbor Street Yard')
  // Five is one more than the four in stock, so the transfer is refused and the number must stay
  // in the field.
  await onPart.getByRole('textbox', { name: 'Quantity' }).fill('5')
  await onPart.getByRole('button', { name: 'Transfer' }).click()
  await expect(page.getByText('Parts Room only has 4 in stock.')).toBeVisible()
  await expect(onPart.getByRole('textbox', { name: 'Quantity' })).toHaveValue('5')
  await onPart.getByRole('textbox', { name: 'Quantity' }).fill('3')
  await onPart.getByRole('button', { name: 'Transfer' }).click()
  await expectTransferred(page)
  // The emptied form offers a quantity of 1, which the next two transfers use as it stands.
  await expect(onPart.getByRole('textbox', { name: 'Quantity' })).toHaveValue('1')

  await openFromMenu(page, 'Storerooms')
  await page.getByRole('link', { name: 'Service Truck Harbor Street Yard' }).click()
  const onStoreroom = await scrollToTransfer(page)
  await choose(page, 'Part', 'Battery, Light Duty')
  await choose(page, 'To Storeroom', 'Tire Shed Harbor Street Yard')
  await onStoreroom.getByRole('button', { name: 'Transfer' }).click()
  await expectTransferred(page)

  await openFromMenu(page, 'Part Transfer')
  // Pressed on an empty form, the button has to ask for the missing fields and not send anything.
  await press(page, 'Transfer')
  await expect(page.getByText('Please ensure all fields are entered before submitting.')).toBeVisible()
  await choose(page, 'Part', 'Battery, Light Duty')
  await choose(page, 'From Storeroom', 'Tire Shed Harbor Street Yard')
  await choose(page, 'To Storeroom', 'Parts Room Harbor Street Yard')
  await press(page, 'Transfer')
  await expectTransferred(page)

  const rows = await findOnShelves(page, 'Battery, Light Duty')
  // The rows must be these three in this order. Parts Room has 4 - 3 + 1 = 2, Service Truck 0 + 3
  // - 1 = 2 and Tire Shed 0 + 1 - 1 = 0, so the three transfers cancel out to the four parts of
  // the beginning.
  await expect(rows.filter({ hasText: 'Harbor Street Yard' })).toHaveText([
    /Parts Room.*2/,
    /Service Truck.*2/,
    /Tire Shed.*0/,
  ])
})
