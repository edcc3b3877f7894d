/*
 * Adds parts to a technician's task and checks the quantity against the stock of the storeroom,
 * first by choosing the part from a list and then by scanning its barcode. Both tests start from
 * the task Replace the tire, and adding a part leads away from its form and back.
 */
import type { Page } from '@playwright/test'
import { choose, expect, save, test } from './client'

async function addPart(page: Page) {
  await page.getByRole('button', { name: 'Add Part Used' }).click()
  await expect(page.getByRole('heading', { name: 'Add new Part to Task' })).toBeVisible()
}

test.beforeEach(async ({ page, client }) => {
  await page.goto('/#/mobile/cards/my-tasks-list')
  await client.signIn('Theo')
  await page.getByRole('link', { name: 'Replace the tire' }).first().click()
})

test('a task uses a part, never more than is there, and its quantity is changed afterwards', async ({ page }) => {
  // Typed but not saved, to see further down that it survives the way to the part's page and back.
  await page.getByLabel('Notes').fill('Front left')
  await addPart(page)
  await choose(page, 'Part', 'Tire, Light Duty')
  await choose(page, 'Storeroom', 'Parts Room')
  // The limit stands in the label, so finding the field already checks that 5 are in stock. 6 is
  // one too many: it brings a warning at once and an error on saving.
  await page.getByLabel('Qty (Max 5)').fill('6')
  await expect(page.getByText('Parts Room only has 5 in stock.')).toBeVisible()
  await save(page)
  await expect(page.getByText('Must not be greater than 5')).toBeVisible()
  await page.getByLabel('Qty (Max 5)').fill('3')
  await save(page)

  const used = page.getByRole('link', { name: /Tire, Light Duty.*3/ })
  await expect(page.getByLabel('Notes')).toHaveValue('Front left')
  await used.click()
  await expect(page.getByRole('heading', { name: 'Update Part to Task' })).toBeVisible()
  // The limit is still 5 although 3 are used: changing an entry counts its own 3 together with the
  // 2 left.
  await page.getByLabel('Qty (Max 5)').fill('4')
  await save(page)
  await expect(page.getByRole('link', { name: /Tire, Light Duty.*4/ })).toBeVisible()

  await addPart(page)
  await choose(page, 'Part', 'Tire, Light Duty')
  await choose(page, 'Storeroom', 'Parts Room')
  // A new entry gets only the rest: 5 in stock less the 4 used.
  await expect(page.getByLabel('Qty (Max 1)')).toBeVisible()
})

test('a part is picked by its barcode, and stays when another scan finds none', async ({ page, isMobile }) => {
  test.skip(!isMobile, 'With the phone’s scanner.')
  const scan = async (result: object) => {
    // The result has to be in place before the button asks for it. It is turned into JSON because
    // the script is passed as text.
    await page.evaluate(`phoneShell.scans(${JSON.stringify(result)})`)
    await page.getByRole('button', { name: 'Scan Part' }).click()
  }
  await addPart(page)
  await scan({ text: 'B-1142' })
  const part = page.getByRole('combobox', { name: 'Part' })
  await expect(part).toHaveText(/Battery, Light Duty/)

  await scan({ text: 'NO-1' })
  await expect(page.getByText('No match was found for barcode NO-1.')).toBeVisible()
  await scan({ failure: 'cancelled' })
  // Neither an unknown barcode nor a cancelled scan may clear the part that was found before.
  await expect(part).toHaveText(/Battery, Light Duty/)

  // Only one storeroom has this battery, so nobody has to choose.
  await page.getByLabel('Qty (Max 4)').fill('1')
  await save(page)
  await expect(page.getByRole('link', { name: /Battery, Light Duty/ })).toBeVisible()
})
