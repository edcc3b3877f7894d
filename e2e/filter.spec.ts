/*
 * Three tests of how a query is put together and used: with taps inside a record, with the
 * keyboard alone on a table, and through the menu that leads to the query's parts. The first runs
 * only on phones, the other two only where there is a keyboard and a wheel. Each signs in and
 * opens its screen from the menu, so none depends on another.
 */
import { expect, openFromMenu, saveRecord, test } from './client'

test('a query in a record comes back as it was saved', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'Done with the thumb; below with the keyboard.')
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Vehicle Intakes')
  await page.getByRole('list', { name: 'Vehicle Intakes' }).getByRole('link').first().click()

  const query = page.getByRole('group', { name: 'Vehicles That Can Stand In' })
  // This is looked up at each use, so after a filter has been added it means the new one. List
  // items without a delete button do not count.
  const added = query
    .getByRole('listitem')
    .filter({ has: page.getByRole('button', { name: 'Delete this filter' }) })
    .last()
  // Each choice leads on to the next.
  const take = (name: string) => page.getByRole('option', { name, exact: true }).click()
  await query.getByRole('button', { name: 'Add Filter' }).click()
  await take('Site')
  await take('Does Not Equal')
  await take('North Depot')
  await added.getByRole('button', { name: 'Add value' }).click()
  await take('Mill Road Workshop')
  await expect(added).toHaveText(/Site.*Does Not Equal.*North Depot.*Mill Road WorkshopAdd value$/)
  // Reading the texts does not wait for anything, so the check above has to come first. After the
  // reload the array must match in number and order as well as in wording.
  const rows = await query.getByRole('listitem').allTextContents()
  await saveRecord(page)

  await page.reload()
  await expect(query.getByRole('listitem')).toHaveText(rows)
})

test('a manager narrows a table down without a mouse', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'Phones have no keyboard.')
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Asset Costs')
  await expect(page.getByText('50,000 rows')).toBeVisible()

  await page.getByRole('button', { name: 'Filter', exact: true }).press('Enter')
  await page.getByRole('button', { name: 'Add Filter' }).press('Enter')
  // The new row has the focus; letters open its lists and search them.
  for (const text of ['Category', 'Equals']) {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
    await page.keyboard.press('Tab')
  }
  // The second Tab has brought the focus to the value, which is plain text and needs no choice
  // from a list.
  await page.keyboard.type('Disposal')
  await page.getByRole('button', { name: 'Apply' }).press('Enter')

  await expect(page.getByText('10,000 rows, filtered')).toBeVisible()
  // Index 0 is the row with the column headers.
  await expect(page.getByRole('row').nth(1)).toContainText('Disposal')
})

test('the menu of a query leads to its parts, and follows whoever scrolls by hand', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Phones have no wheel.')
  // A window this low leaves the parts no room to stand side by side in view. If they all fitted,
  // nothing would scroll and the wheel could not change the current part.
  await page.setViewportSize({ width: 1280, height: 420 })
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Asset Costs')
  await page.getByRole('button', { name: 'Filter', exact: true }).click()
  const menu = page.getByRole('navigation', { name: 'Parts of the query' })
  const current = menu.locator('[aria-current=true]')
  await expect(current).toHaveText('Filters')
  await menu.getByRole('button', { name: 'Sorting' }).click()
  await expect(page.getByRole('heading', { name: 'Sorting' })).toBeInViewport()
  await expect(current).toHaveText('Sorting')
  // The wheel turns whatever lies under the mouse, which is still over the menu after the click.
  await page.getByRole('heading', { name: 'Sorting' }).hover()
  await page.mouse.wheel(0, -2_000)
  await expect(current).toHaveText('Filters')
})
