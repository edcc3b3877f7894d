/*
 * Two browser tests that hold figures against the records behind them: the count on a tile against
 * the list it opens, and a long table that is filtered, sorted and read row by row with a summary
 * beside it. Both go to a card's address before signing in, so the sign-in has to lead on to that
 * card. In the second test each step builds on the state left by the one before.
 */
import { choose, expect, test } from './client'

test('a tile shows how many records there are, and opens them', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/today')
  await client.signIn('Maya')
  const tile = page.getByRole('link', { name: /^Assets Out of Service: \d+$/ })
  // The label is in the accessible name only; the visible text has to be the bare number, since a
  // label in it would give NaN. It is read before the click, which leaves the tile's screen.
  const count = Number(await tile.innerText())
  await tile.click()
  await expect(page.getByRole('heading', { name: 'Assets', exact: true })).toBeVisible()
  await expect(page.getByRole('listitem')).toHaveCount(count)
})

test('a long list of figures is filtered and sorted, and shows the summary of a row', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Phones have the touch list.')
  await page.goto('/#/mobile/cards/asset-costs-list')
  await client.signIn('Maya')
  await expect(page.getByText('50,000 rows')).toBeVisible()

  await page.getByRole('button', { name: 'Filter', exact: true }).click()
  const filter = page.getByRole('dialog', { name: 'Filter' })
  await filter.getByRole('button', { name: 'Add Filter' }).click()
  await choose(page, 'Field', 'Category')
  await choose(page, 'Operator', 'Equals')
  await filter.getByRole('textbox', { name: 'Value' }).fill('Parts')
  await filter.getByRole('button', { name: 'Apply' }).click()
  await expect(page.getByText('10,000 rows')).toBeVisible()

  const grid = page.getByRole('grid')
  await grid.getByRole('button', { name: 'Year' }).click()
  await expect(grid.getByRole('columnheader', { name: 'Year' })).toHaveAttribute('aria-sort', 'ascending')
  // A row of the old order would not be there any more.
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeHidden()
  await grid.focus()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  const summary = page.getByRole('complementary', { name: 'Summary' })
  // The anchors keep out a definition that merely contains the word.
  await expect(summary.getByRole('definition').filter({ hasText: /^Parts$/ })).toBeVisible()
  await expect(summary.getByRole('link', { name: /^Work Orders: \d+$/ })).toBeVisible()

  // The focus is still in the table, and the next row is one key away.
  const selected = grid.getByRole('row', { selected: true })
  await expect(selected).toHaveAttribute('aria-rowindex', '3')
  // The locator is looked up afresh at each use, so it finds row 3 and then row 4. Had opening the
  // summary taken the focus away, these keys would not move the selection.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(selected).toHaveAttribute('aria-rowindex', '4')
  await page.keyboard.press('Escape')
  await expect(summary).toBeHidden()

  // Opens the summary again after Escape has closed it, so that its own button is tried too. That
  // button must hand the focus back to the table.
  await page.keyboard.press('Enter')
  await summary.getByRole('button', { name: 'Close summary' }).click()
  await expect(summary).toBeHidden()
  await expect(grid).toBeFocused()
})
