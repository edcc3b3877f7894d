import { expect, test } from './client'

test('whoever comes back from a record stands where it was opened, with the search still there', async ({
  page,
  client,
}) => {
  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Maya')
  const rows = page.getByRole('listitem')
  await expect(rows.first()).toBeVisible()
  const search = page.getByRole('searchbox', { name: 'Search' })
  await search.fill('3')
  await search.press('Enter')
  await expect(rows.first()).toContainText('3')
  // The last rows come as one scrolls towards them.
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    await expect(page.getByRole('button', { name: 'Show all' })).toBeVisible({ timeout: 500 })
  }).toPass()
  const name = await rows.last().innerText()
  await rows.last().getByRole('link').click()
  await expect(search).toBeHidden()

  await page.goBack()
  await expect(rows.last()).toBeInViewport()
  expect(await rows.last().innerText()).toBe(name)
  await expect(search).toHaveValue('3')
})
