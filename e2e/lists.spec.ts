/*
 * Exercises the lists that records are opened from: coming back to the same row and search,
 * pulling to read anew, and selecting text in a row without opening it. The first test opens the
 * last row twice, the second time with a slow service, to see that returning rows do not disturb
 * somebody who types. Finger and mouse are driven by raw events, so those two tests run only on
 * the kind of device they fit.
 */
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
    // The short timeout lets a vain look end soon, so that the block is tried again and scrolls to
    // the row that is last by then.
    await expect(page.getByRole('button', { name: 'Show all' })).toBeVisible({ timeout: 500 })
  }).toPass()
  const name = await rows.last().innerText()
  await rows.last().getByRole('link').click()
  // The search has to be gone before going back, or the checks below could pass on the list that
  // was never left.
  await expect(search).toBeHidden()

  await page.goBack()
  await expect(rows.last()).toBeInViewport()
  expect(await rows.last().innerText()).toBe(name)
  await expect(search).toHaveValue('3')

  // Whoever types before the rows are back goes on typing.
  await rows.last().getByRole('link').click()
  await expect(search).toBeHidden()
  // Two seconds without rows leave time to type before they arrive.
  await client.behave({ slow: { assets: 2000 } })
  await page.goBack()
  await search.pressSequentially('7')
  await expect(rows.last()).toBeVisible()
  await expect(search).toBeFocused()
})

test('a pull reads the list anew, wherever the finger goes down', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'Without a finger.')
  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Maya')
  const row = page.getByRole('listitem').getByRole('link').first()
  const { x, y, width } = (await row.boundingBox()) ?? { x: 0, y: 0, width: 0 }
  // Counting begins after the list has loaded, so its first reading is not taken for the result of
  // a pull.
  let reads = 0
  page.on('request', (request) => (reads += Number(/assets\/assets\?/.test(request.url()))))

  const finger = await page.context().newCDPSession(page)
  // The list takes a pull once the browser has reported that its top can be seen.
  await expect(async () => {
    // The first value is 0 and puts the finger down; the others move it, 140 pixels in the end. It
    // starts near the row's right edge, on the link itself, which must not keep the pull from
    // working.
    for (const down of [0, 20, 60, 100, 140]) {
      const touchPoints = [{ x: x + width - 4, y: y + 4 + down }]
      await finger.send('Input.dispatchTouchEvent', { type: down ? 'touchMove' : 'touchStart', touchPoints })
    }
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    expect(reads).toBeGreaterThan(0)
  }).toPass()
})

test('a part number can be marked in its row, which opens with a click, here or in another window', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Without a mouse.')
  await page.goto('/#/mobile/cards/parts-list')
  await client.signIn('Maya')
  const row = page.getByRole('list', { name: 'Parts' }).getByRole('link', { name: 'AF-1057' })
  const number = await row.getByText('AF-1057').boundingBox()
  if (!number) throw new Error('The number does not show.')
  const middle = number.y + number.height / 2
  await page.mouse.move(number.x + 1, middle)
  await page.mouse.down()
  // The drag runs from one pixel inside the number to one pixel before its end, in steps, as a
  // hand would mark it.
  await page.mouse.move(number.x + number.width - 1, middle, { steps: 5 })
  await page.mouse.up()
  expect(await page.evaluate(() => String(getSelection()))).toContain('AF-1057')
  // Letting go of the mouse over the link must not count as a click, so the list is still there.
  await expect(page).toHaveTitle('Parts | Vantrel')

  // The wait comes before the click, because the new window could open before anybody listens for
  // it.
  const opened = page.context().waitForEvent('page')
  await row.click({ modifiers: ['ControlOrMeta'] })
  await expect(await opened).toHaveTitle(/AF-1057/)
  await row.click()
  await expect(page).toHaveTitle(/AF-1057/)
})
