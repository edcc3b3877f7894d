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
  await expect(page.getByRole('status').filter({ hasText: /\d+ found/ })).toBeAttached()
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

test('a pull reads the list anew, wherever the finger goes down', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'Without a finger.')
  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Maya')
  const row = page.getByRole('listitem').getByRole('link').first()
  const { x, y, width } = (await row.boundingBox()) ?? { x: 0, y: 0, width: 0 }
  let reads = 0
  page.on('request', (request) => (reads += Number(/assets\/assets\?/.test(request.url()))))

  const finger = await page.context().newCDPSession(page)
  // The list takes a pull once the browser has reported that its top can be seen.
  await expect(async () => {
    for (const down of [0, 20, 60, 100, 140]) {
      const touchPoints = [{ x: x + width - 4, y: y + 4 + down }]
      await finger.send('Input.dispatchTouchEvent', { type: down ? 'touchMove' : 'touchStart', touchPoints })
    }
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    expect(reads).toBeGreaterThan(0)
  }).toPass()
})
