/*
 * Counts the parts of a storeroom through the page and compares what was typed with what the
 * service accepted. The first test enters quantities, disturbs the table by sorting, filtering and
 * leaving count mode, has one save refused and then checks the requests of the successful one. The
 * second makes sure that an unsaved count isn't lost by going back without a question.
 */
import type { Page } from '@playwright/test'
import { expect, openFromMenu, test } from './client'

/**
 * The request body is cast to this shape unchecked, so a field renamed in the client would show up
 * as undefined in the test and not as a type error.
 */
interface Line {
  inventoryTransactionHeaderId: number
  part: string
  quantity: number
}

/** The lines that the service has stored, and the movements that were completed. */
function followMovements(page: Page) {
  const lines: Line[] = []
  const completed: string[] = []
  // The arrays are filled while the test runs, and the caller holds the same arrays. They are
  // complete only after the save has finished, so read them after its success message.
  page.on('response', (response) => {
    // Refused requests are left out, which lets the final comparison show that the failed attempt
    // stored no line.
    if (!response.ok()) return
    if (response.url().includes('/createadjustmentdetail')) lines.push(response.request().postDataJSON())
    else if (/transactionheaders\/\d+\/update/i.test(response.url())) completed.push(response.url())
  })
  return { lines, completed }
}

test('a parts clerk counts a large storeroom, whatever the table shows meanwhile', async ({
  page,
  client,
  isMobile,
}) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openFromMenu(page, 'Storerooms')
  await page.getByRole('link', { name: /Small Parts Store/ }).click()
  // Has to come before the first save, because the listener hears nothing of earlier responses.
  const { lines, completed } = followMovements(page)
  // Without the exact match, "Count" would also find "Stop Counting", and "Filter" would find
  // "Saved filters" or "Clear Filter".
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()
  const grid = page.getByRole('region', { name: 'Parts on Hand' }).getByRole('grid')
  const field = (part: string) => page.getByLabel(`New quantity of ${part}`)
  // The number is part of the button's name, so pressing it also checks how many parts are
  // counted.
  const saveCount = async (count: number) => {
    await press(`Adjust Stock (${count})`)
    return page.getByRole('alertdialog', { name: 'Are you sure' })
  }

  await press('Count')
  await expect(grid.getByRole('columnheader')).toHaveText(['Part Identifier', 'Old', 'New'])
  await field('ZAH-1000').click()
  // Enter moves on to the next row. Starting at ZAH-1000, the 7 goes there, 2.5 to ZAH-1005 and 0
  // to the row after it, which leaves the focus on ZAH-1015. The 2.5 is there to be refused later.
  for (const quantity of ['7', '2.5', '0']) {
    await page.keyboard.type(quantity)
    await page.keyboard.press('Enter')
  }
  await expect(field('ZAH-1015')).toBeFocused()

  // Sorted, filtered and left alone for a while, the count stays.
  await grid.getByRole('button', { name: 'Old' }).click()
  // Row 0 holds the column headers, so index 1 is the first part.
  await expect(page.getByRole('row').nth(1)).toContainText('--')
  await press('Saved filters')
  await page.getByRole('menuitem', { name: 'Running Low' }).click()
  await expect(page.getByText('Saved filter "Running Low"')).toBeVisible()
  await expect(page.getByRole('row').nth(1)).toContainText('ZAH-1000')
  await expect(field('ZAH-1000')).toHaveValue('7')
  await field('ZAH-1045').fill('4')
  await press('Stop Counting')
  // The four are 7, 2.5, 0 and 4: a zero is a count too, unlike a field left empty.
  await expect(page.getByText('4 counted, not saved yet')).toBeVisible()
  await press('Filter')
  await press('Add Filter')
  for (const choice of ['Description', 'Contains']) {
    // A phone leads from choice to choice; on a desktop the letters do.
    if (isMobile) await page.getByRole('option', { name: choice, exact: true }).click()
    else for (const key of [...choice, 'Enter', 'Tab']) await page.keyboard.press(key)
  }
  await page.getByRole('dialog').getByRole('textbox').last().fill('Fuse')
  await press('Apply')
  await expect(page.getByText('rows, filtered')).toBeVisible()
  await press('Count')
  // This is the fifth entry, and the part added by hand below is the sixth.
  await field('ZBF-1000').fill('3')

  await page.getByRole('region', { name: 'Parts on Hand' }).getByRole('button', { name: 'Add to Count' }).click()
  await page.getByPlaceholder('Search').locator('visible=true').fill('AF-1057')
  await page.getByRole('option', { name: 'AF-1057' }).click()
  const added = page.getByRole('group', { name: 'Added part' })
  await added.getByLabel('New Quantity').fill('30')
  await added.getByLabel('FIFO Cost').fill('0.35')

  const confirmation = await saveCount(6)
  await expect(confirmation.getByRole('listitem')).toHaveCount(6)
  // Dropping a part here takes it out of the count itself, so the next save is for five.
  await confirmation.getByRole('button', { name: 'Remove ZBF-1000' }).click()
  await confirmation.getByRole('combobox', { name: 'Select GL Account' }).click()
  await page.getByRole('option', { name: 'Inventory Shrinkage' }).click()
  await confirmation.getByRole('button', { name: 'OK' }).click()

  // Nobody has half a hose.
  await expect(page.getByText('counted in whole numbers')).toBeVisible()
  await press('Clear Filter')
  await field('ZAH-1005').fill('2')
  // The returned dialog isn't needed: the earlier locator finds the reopened one. The account
  // chosen before the refusal must still be set in it.
  await saveCount(5)
  await expect(confirmation.getByRole('combobox', { name: 'Select GL Account' })).toHaveText(/Inventory Shrinkage/)
  await confirmation.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()

  // The added part goes first, then the counted rows: 2 has replaced 2.5, and the 3 of the removed
  // ZBF-1000 is missing. The exact list would also reveal a line stored twice.
  expect(lines.map(({ quantity }) => quantity)).toEqual([30, 7, 2, 0, 4])
  // One save makes one movement: the five lines share a header, and that header is completed once.
  expect(new Set(lines.map((line) => line.inventoryTransactionHeaderId)).size).toBe(1)
  expect(completed).toHaveLength(1)
  for (const [part, quantity] of [
    ['AF-1057', 30],
    ['ZAH-1005', 2],
  ]) {
    await expect(grid.getByRole('row').filter({ hasText: String(part) })).toContainText(String(quantity))
  }
})

test('whoever leaves a count is asked first', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/part-stores-list')
  await client.signIn('Piotr')
  await page.getByRole('link', { name: /Small Parts Store/ }).click()
  await page.getByRole('button', { name: 'Count', exact: true }).click()
  await page.getByLabel('New quantity of ZAH-1000').fill('7')
  await page.goBack()
  // Staying must keep both the address and the typed 7. The second attempt to go back has to ask
  // again.
  await page.getByRole('button', { name: 'Stay' }).click()
  await expect(page).toHaveURL(/part-store-details/)
  await expect(page.getByLabel('New quantity of ZAH-1000')).toHaveValue('7')
  await page.goBack()
  await page.getByRole('button', { name: 'Leave' }).click()
  await expect(page.getByRole('link', { name: /Small Parts Store/ })).toBeVisible()
})
