/*
 * These tests move tiles across a board with a row for each storeroom and a column for each stage
 * of a purchase. Before each, Piotr opens the board with a clock that the test controls. They
 * follow purchases from requisition to closed receipt, let the service fail while an order is
 * being prepared, and have a colleague move a tile while a question is open. Tiles are found by
 * their number, either on the whole page or within one cell.
 */
import type { Locator, Page } from '@playwright/test'
import { choosePlace, moveTile } from './board'
import { expect, openFromMenu, test } from './client'

const tile = (place: Page | Locator, name: string) => place.locator('.kanban-tile').filter({ hasText: name })
/** The cells of a storeroom, by the fields of their columns. */
const cellsOf = (page: Page, storeroom: RegExp) => (column: string) =>
  page.getByRole('row').filter({ hasText: storeroom }).locator(`[data-column=${column}]`)

test.beforeEach(async ({ page, client }) => {
  // The clock has to be installed before the page is opened, so that the timers of the page run on
  // it. The last test relies on this.
  await page.clock.install()
  await page.goto('/')
  await client.signIn('Piotr')
  await openFromMenu(page, 'Purchase Order Workboard')
})

const question = (page: Page) => page.getByRole('dialog', { name: 'Create Purchase Order' })

test('a clerk takes purchases from the requisition to the paid receipt', async ({ page, isMobile }) => {
  // There is a Parts Room at Harbor and another at Airport, so each pattern names the room and the
  // site.
  const [yard, shed, garage] = [/Parts Room.*Harbor/, /Tire Shed.*Harbor/, /Parts Room.*Airport/].map((storeroom) =>
    cellsOf(page, storeroom),
  )
  const move = (name: string, to: Locator, place: string) => moveTile(page, isMobile, tile(page, name), to, place)

  await move('PR-3103', garage('inProcess'), 'Move to On Order/In Process')
  // This requisition becomes an order straight away. The next one asks first which parts to
  // include and where they go.
  await expect(tile(garage('inProcess'), 'PO-7408')).toBeVisible()
  await expect(tile(page, 'PR-3103')).toHaveCount(0)

  await move('PR-3104', yard('inProcess'), 'Move to On Order/In Process')
  const part = (name: string) => question(page).getByRole('group', { name })
  // The switch starts out on, so this press leaves the part out. Of the three parts two remain,
  // which the receipt confirms further down with "Parts: 2".
  await part('AF-1057').getByRole('switch', { name: 'Include' }).click()
  await part('OF-1040').getByLabel('Quantity').fill('5')
  await question(page).getByRole('combobox', { name: 'Part Storeroom' }).click()
  await page.getByRole('option', { name: 'Tire Shed' }).click()
  await question(page).getByRole('button', { name: 'Create', exact: true }).dblclick()
  await expect(page.getByText('Purchase Order created successfully')).toBeVisible()

  // The order appears in the row of the Tire Shed that was chosen in the question, although the
  // tile was dropped on the Parts Room.
  await expect(tile(shed('inProcess'), 'PO-7409')).toBeVisible()
  await expect(tile(page, 'PR-3104')).toHaveCount(0)
  // A second order from the double click would have taken the next number, PO-7410.
  await expect(tile(page, 'PO-7410')).toHaveCount(0)

  await move('PO-7409', shed('receipt'), 'Move to Receipt')
  // The receipt has a number of its own, so from here on the tile is looked up as RC-5206.
  await expect(tile(shed('receipt'), 'RC-5206')).toContainText('Parts: 2')
  await move('RC-5206', shed('okToPay'), 'Move to OK to Pay')
  await expect(tile(shed('okToPay'), 'RC-5206')).toBeVisible()
  await move('RC-5206', shed('closed'), 'Move to Closed')
  // Closed receipts leave the board, so the tile is gone from every column.
  await expect(tile(page, 'RC-5206')).toHaveCount(0)

  await move('RC-5201', yard('closed'), 'Move to Closed')
  await expect(page.getByText('PO-7405 is not complete yet.')).toBeVisible()
  // A refused move has to put the tile back where it came from.
  await expect(tile(yard('receipt'), 'RC-5201')).toBeVisible()
})

test('what can’t be asked is said, and can be asked again', async ({ page, client }) => {
  const order = () => choosePlace(page, tile(page, 'PR-3104'), 'Move to On Order/In Process')
  // Each round makes one of the two requests behind the question fail.
  for (const path of ['inventory/partstores', 'procurement/purchaserequisitionitems']) {
    await client.behave({ fail: { [path]: 500 } })
    await order()
    await expect(page.getByText('The service is out of order.')).toBeVisible()
    // The message is closed so that the next round can't mistake it for its own.
    await page.getByRole('button', { name: 'Close', exact: true }).click()
  }
  await client.behave()
  await order()
  await expect(question(page).getByRole('group')).toHaveCount(3)
  await question(page).getByRole('button', { name: 'Cancel' }).click()
  await expect(question(page)).toBeHidden()
  // Cancelling must not use up the requisition: the same move asks again.
  await order()
  await expect(question(page)).toBeVisible()
})

test('what a colleague moves shows behind the open question, which keeps what was typed', async ({ page, client }) => {
  await choosePlace(page, tile(page, 'PR-3104'), 'Move to On Order/In Process')
  const quantity = question(page).getByRole('group', { name: 'OF-1040' }).getByLabel('Quantity')
  await quantity.fill('5')
  const maya = await client.invite('Maya', page.url())
  await choosePlace(maya, tile(maya, 'RC-5205'), 'Move to Closed')
  await expect(tile(maya, 'RC-5205')).toHaveCount(0)

  // Five minutes pass at once on Piotr's page, so its board catches up without a reload, which
  // would have lost the 5 he typed.
  await page.clock.fastForward('05:00')
  await expect(tile(page, 'RC-5205')).toHaveCount(0)
  await expect(quantity).toHaveValue('5')
})
