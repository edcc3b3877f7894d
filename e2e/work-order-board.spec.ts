/*
 * Browser tests of the workboard, where requests, estimates and orders are tiles that people move
 * from column to column. Each test starts as a manager on the second page, at the row of one bus,
 * and finds tiles by column and text. Moves go through helpers that suit the device, while the
 * last two tests work the keyboard and raw touches themselves. Several tests make the service slow
 * or let it fail, to see what the board shows meanwhile.
 */
import type { Locator, Page } from '@playwright/test'
import { choosePlace, middle, moveTile } from './board'
import { expect, openFromMenu, openRecord, test } from './client'

/** The bus that stands on the second page, with four requests that nobody has taken care of. */
const cell = (page: Page, column: string) =>
  page.getByRole('row').filter({ hasText: '2103' }).locator(`[data-column=${column}]`)
const tiles = (page: Page, column: string) => cell(page, column).locator('.kanban-tile')
/**
 * Looks within one column only, so a tile that has moved is no longer found under its old column.
 */
const tile = (page: Page, column: string, name: string) => tiles(page, column).filter({ hasText: name })

const openSecondPage = (page: Page) =>
  page.getByRole('navigation', { name: 'Pages' }).getByRole('button', { name: '2', exact: true }).click()

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Work Order Workboard')
  await openSecondPage(page)
  // Waits until the second page has arrived, as the tests reach for its tiles at once.
  await expect(tile(page, 'requested', 'Brakes squeal')).toBeVisible()
})

test('a manager takes work from the request to the review', async ({ page, isMobile }) => {
  const move = (moved: Locator, to: Locator, place: string | RegExp) => moveTile(page, isMobile, moved, to, place)

  // Estimates may stand here already, so later counts are compared with this one.
  const before = await tiles(page, 'evaluating').count()
  await move(tile(page, 'requested', 'Brakes squeal'), cell(page, 'evaluating'), 'Move to Evaluating')
  await expect(tiles(page, 'evaluating')).toHaveCount(before + 1)
  // Means whichever tile is last at the time of use. It fits the new estimate only until that
  // moves on to Approved.
  const estimate = tiles(page, 'evaluating').last()
  const name = (await estimate.getByRole('link').textContent()) ?? ''
  await move(tile(page, 'requested', 'Light does not work'), estimate, `Add to ${name}`)
  await expect(estimate).toContainText('Work Requests: 2')
  // Two of the four requests have gone into the estimate, which leaves two.
  await expect(tiles(page, 'requested')).toHaveCount(2)

  await move(estimate, cell(page, 'approved'), 'Move to Approved')
  await expect(tiles(page, 'evaluating')).toHaveCount(before)
  // The approved tile has a name of its own, which is read here and then followed through the
  // remaining columns.
  const order = (await tiles(page, 'approved').getByRole('link').first().textContent()) ?? ''
  await move(tile(page, 'approved', order), cell(page, 'inprogress'), 'Move to In Progress')
  await move(tile(page, 'inprogress', order), cell(page, 'review'), 'Move to Review')
  // The order can't be completed while its requests are open, so the tile has to stay under review
  // and the message has to name what is open.
  await move(tile(page, 'review', order), cell(page, 'completed'), 'Move to Completed')
  await expect(page.getByText(/can’t be completed yet. Still open: .*Brakes squeal/)).toBeVisible()
  await expect(tile(page, 'review', order)).toBeVisible()

  await move(tile(page, 'requested', 'Steering is stiff'), cell(page, 'inprogress'), 'Move to In Progress')
  await expect(tiles(page, 'inprogress')).toHaveCount(1)
  // The whole column serves as the target, which works because it holds exactly one tile, as the
  // count before has made sure.
  await move(tile(page, 'requested', 'Tire is worn'), tiles(page, 'inprogress'), /^Add to WO-/)
  await expect(tiles(page, 'inprogress')).toContainText('Work Requests: 2')
  await expect(tiles(page, 'requested')).toHaveCount(0)

  // The record itself has to agree with the board, not just the place of the tile.
  await openRecord(page, 'Work Orders', order)
  await expect(page.getByRole('main')).toContainText('Review')
})

test('whoever opens a tile comes back to the same page', async ({ page }) => {
  await tile(page, 'requested', 'Brakes squeal').getByRole('link').click()
  await expect(page).toHaveTitle(/Brakes squeal|Work Request/)
  await page.goBack()
  await expect(tile(page, 'requested', 'Brakes squeal')).toBeVisible()
  // Going back keeps the page, whereas coming from the menu starts over at the first ten rows.
  await openFromMenu(page, 'Work Orders')
  await openFromMenu(page, 'Work Order Workboard')
  await expect(page.getByText(/^1–10 of/)).toBeVisible()
})

test('the filter of a board holds until people begin anew', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'With the keyboard.')
  await page.getByRole('button', { name: 'Search and Select' }).press('Enter')
  await page.getByRole('button', { name: 'Add Filter' }).press('Enter')
  // People type on, and apply it before the site is found.
  await client.behave({ delay: 500 })
  // Field, comparison and value are filled in turn: typing narrows the choices, Enter takes one
  // and Tab leads to the next. This relies on the focus standing in the first of them.
  for (const text of ['Site', 'Equals', 'Harbor Street Yard']) {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
    await page.keyboard.press('Tab')
  }
  await page.getByRole('button', { name: 'Apply' }).press('Enter')
  // From the second page to the first.
  await expect(page.getByRole('row').filter({ hasText: 'North Depot' })).toHaveCount(0)

  await tile(page, 'requested', 'Brakes squeal').getByRole('link').click()
  await expect(page).toHaveTitle(/Work Request/)
  await page.goBack()
  await expect(tile(page, 'requested', 'Brakes squeal')).toBeVisible()
  await expect(page.getByRole('row').filter({ hasText: 'North Depot' })).toHaveCount(0)
  await page.getByRole('button', { name: 'Show all' }).click()
  await expect(page.getByRole('row').filter({ hasText: 'North Depot' }).first()).toBeVisible()
})

test('a drop that fails says why, and leaves the tile where its record is', async ({ page, client }) => {
  // Fails only the call that creates a record from a drop; the rest of the board keeps working.
  await client.behave({ fail: { 'maintenance/workboard/create': 500 } })
  await choosePlace(page, tile(page, 'requested', 'Brakes squeal'), 'Move to Approved')
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await expect(tile(page, 'requested', 'Brakes squeal')).toBeVisible()
  // Without arguments the service answers normally again, so the same move now has to succeed.
  await client.behave()
  await choosePlace(page, tile(page, 'requested', 'Brakes squeal'), 'Move to Approved')
  await expect(tiles(page, 'approved')).toHaveCount(1)
})

test('the places to choose from stay where they are, whatever comes of the details', async ({ page, client }) => {
  // Holds the details back for a second, which leaves time to measure the sheet before they come.
  await client.behave({ slow: { 'maintenance/todoitems': 1_000 } })
  // The second click of a double click must neither choose a place nor close the sheet.
  await page.getByRole('button', { name: 'Move WO-' }).first().dblclick()
  const sheet = page.getByRole('dialog', { name: 'Move WO-' })
  const cancel = sheet.getByRole('button', { name: 'Cancel' })
  // A trial click presses nothing, but waits until the button has stopped moving and can be
  // reached. Measured earlier, its place could be one from the middle of an animation.
  await cancel.click({ trial: true })
  const before = await cancel.boundingBox()
  await expect(sheet).toContainText('Tasks:')
  // This comparison doesn't retry, so the details have to be on screen before it.
  expect(await cancel.boundingBox()).toEqual(before)
  await cancel.click()

  await client.behave({ fail: { 'maintenance/todoitems': 500 } })
  await page.getByRole('button', { name: 'Move WO-' }).nth(1).click()
  await expect(sheet).toContainText('The details could not be loaded.')
})

test('the keyboard alone takes work along', async ({ page, isMobile }) => {
  test.skip(isMobile, 'A phone has none.')
  const grid = page.getByRole('grid')
  await grid.focus()
  await page.keyboard.press('Enter')
  // Enter on the grid leads into it, to the button of the first tile.
  await expect(tiles(page, 'requested').first().getByRole('button')).toBeFocused()
  // Nobody who knows the keys waits until the places have faded in.
  for (const key of ['Enter', 'Tab', 'Enter']) await page.keyboard.press(key)
  // One tile stood here before, so two mean that the move was made once. The focus has to follow
  // the tile.
  await expect(tiles(page, 'evaluating')).toHaveCount(2)
  await expect(tiles(page, 'evaluating').last().getByRole('button')).toBeFocused()
})

test('a finger drags a tile by its strip, and further than the screen shows', async ({ page, isMobile }) => {
  test.skip(!isMobile, 'With a finger.')
  // Playwright's touchscreen only taps, so the drag is sent as single touch events through
  // Chromium's own protocol.
  const finger = await page.context().newCDPSession(page)
  const touch = (type: string, ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type: type as 'touchMove', touchPoints })
  const { x, y } = await middle(tile(page, 'requested', 'Brakes squeal').getByRole('button'))
  await touch('touchStart', { x, y })
  await touch('touchMove', { x: x + 30, y })
  // Near the right edge of the screen the board scrolls by itself while the finger rests.
  await touch('touchMove', { x: 380, y })
  // A busy machine may see it only once it has gone by.
  await expect(async () => {
    // Waits until the left edge of the column has come far enough in, looking every 50
    // milliseconds.
    expect((await cell(page, 'scheduled').boundingBox())?.x).toBeLessThan(220)
  }).toPass({ intervals: [50] })
  // Leaving the edge ends the scrolling, so that the place measured next stays put.
  await touch('touchMove', { x: 250, y })
  // What names the row lies over places to drop.
  await touch('touchMove', await middle(cell(page, 'scheduled').locator('.place')))
  await expect(page.locator('.target')).toBeVisible()
  // Here the finger is over the name of the row, so no place beneath may be marked.
  await touch('touchMove', { x: 60, y })
  await expect(page.locator('.target')).toHaveCount(0)
  await touch('touchMove', await middle(cell(page, 'scheduled').locator('.place')))
  await expect(page.locator('.target')).toBeVisible()
  // An ending touch carries no points; the tile drops at the place marked last.
  await touch('touchEnd')
  await expect(tiles(page, 'scheduled')).toHaveCount(1)
})
