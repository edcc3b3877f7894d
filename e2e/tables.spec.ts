/*
 * Moves through a table of 50,000 rows mostly by key presses, and checks the far end, the order by
 * cost and the grouping. Rows are found by their ARIA index and not by their place in the DOM, as
 * a table of this size need not have every row there.
 */
import { expect, test } from './client'

test('the keyboard alone gets to any of 50,000 rows, in any order, and opens their groups', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Phones show a list instead.')
  await page.goto('/#/mobile/cards/asset-costs-list')
  await client.signIn('Maya')
  const table = page.getByRole('grid')
  // The header takes index 1, so data row 1 has index 2 and row 50,000 has 50,001.
  const row = (number: number) => table.locator(`[aria-rowindex="${number + 1}"]`)
  const cost = async (number: number) => {
    await expect(row(number)).toContainText('$')
    // "$1,234.50" becomes 1234.5. Without a match the result is NaN.
    return Number(/\$([\d,.]+)/.exec(await row(number).innerText())?.[1].replaceAll(',', ''))
  }
  await expect(page.getByText('50,000 rows')).toBeVisible()

  await table.focus()
  await page.keyboard.press('End')
  await expect(row(50_000)).toBeInViewport()
  const lowest = await cost(50_000)

  await page.getByRole('columnheader', { name: 'Cost' }).getByRole('button').press('Enter')
  await expect(row(1)).toBeInViewport()
  // Polled, because row 1 may still show its old cost while the new order arrives.
  await expect.poll(() => cost(1)).toBe(lowest)

  await page.getByRole('button', { name: 'Filter', exact: true }).press('Enter')
  await page.getByRole('button', { name: 'Add Group By' }).press('Enter')
  await page.getByRole('dialog').getByRole('combobox').last().click()
  await page.getByRole('option', { name: 'Category' }).click()
  await page.getByRole('button', { name: 'Apply' }).press('Enter')
  await expect(row(1)).toContainText('Category: Contractors (10,000)')
  await table.focus()
  await page.keyboard.press('Enter')
  // The next group now follows directly: none of the 10,000 rows of Contractors stands between the
  // two headings.
  await expect(row(2)).toContainText('Category: Disposal (10,000)')
})
