/*
 * Arranges the favorites of the menu by dragging, by keys and by a dialog, then checks what is
 * kept and what is dropped. The drag helper works with finger or mouse, and lets go only once the
 * page marks the intended place. The first test saves and looks at the menu in two sessions; the
 * second never saves, so its changes must be asked about on leaving and undone by a reset.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from './client'

const address = '/#/mobile/cards/navigation-settings'

const row = (page: Page, title: string) => page.getByRole('button', { name: `Move ${title}`, exact: true })
/**
 * Reads the current values of the inputs, in the order of the page. It does not wait for a change,
 * so the check after a drag polls it.
 */
const titles = (page: Page) =>
  page.getByLabel('Name this favorite').evaluateAll((fields) => fields.map((field) => 'value' in field && field.value))

async function middle(element: Locator) {
  const { x, y, width, height } = (await element.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  return { x: x + width / 2, y: y + height / 2 }
}

/** By finger where there is one, which Playwright itself can't move. */
async function drag(page: Page, from: Locator, to: Locator) {
  // Either false or a session that can send raw touch events; both the moves and the release below
  // depend on it.
  const finger = test.info().project.use.hasTouch && (await page.context().newCDPSession(page))
  const [start, end] = [await middle(from), await middle(to)]
  // A stop halfway makes the drag more than one jump: from a height of 300 to 100 it passes 200.
  const between = { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 }

  if (finger) {
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [start] })
    for (const point of [between, end]) {
      await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [point] })
    }
  } else {
    await page.mouse.move(start.x, start.y)
    await page.mouse.down()
    for (const { x, y } of [between, end]) await page.mouse.move(x, y)
  }
  // The mark shows where the row will land.
  await expect.poll(async () => Math.abs((await middle(page.locator('.place'))).y - end.y)).toBeLessThan(20)
  // Letting go any earlier could drop the row at a place the page had not yet worked out; the
  // mark's middle has to be within 20 pixels of the target's.
  if (finger) await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  else await page.mouse.up()
}

test('people arrange their menu by dragging, and find it so wherever they sign in', async ({ page, client }) => {
  await page.goto(address)
  await client.signIn('Alice')
  await expect(row(page, 'Assets')).toBeVisible()
  expect(await titles(page)).toEqual(['Assets', 'Parts', 'Work Requests'])

  await drag(page, row(page, 'Work Requests'), row(page, 'Assets'))
  await expect.poll(() => titles(page)).toEqual(['Work Requests', 'Assets', 'Parts'])
  // A click on a row opens the dialog for moving it, so this shows that the end of a drag is not
  // taken for a click.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByRole('button', { name: 'Add Folder' }).last().click()
  // Nothing is clicked before typing: the new folder's name must already have the focus.
  await page.keyboard.type('Every day')
  const folder = page.getByRole('listitem').filter({ has: row(page, 'Every day') })
  // The target is the list inside the folder, so the row goes into the folder and not beside it.
  await drag(page, row(page, 'Assets'), folder.getByRole('list'))
  await expect(folder.getByRole('listitem').filter({ has: row(page, 'Assets') })).toBeVisible()

  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Saved Changes')).toBeVisible()

  // The second session is opened after the save, so it can have the arrangement only from the
  // service.
  for (const where of [page, await client.invite('Alice', '/')]) {
    await where.getByRole('button', { name: 'Menu' }).click()
    const menu = where.getByRole('navigation', { name: 'Menu' })
    const favorites = menu.locator('section').filter({ has: where.getByRole('heading', { name: 'Favorites' }) })
    await favorites.getByText('Every day').click()
    await expect(favorites.getByText('Assets')).toBeVisible()
    // Assets follows the folder it lies in, and the two rows outside come after it in the order
    // the first drag gave them.
    await expect(favorites.locator('.title')).toHaveText(['Every day', 'Assets', 'Work Requests', 'Parts'])
  }
})

test('what is not saved is asked about on the way out, and dropped by a reset', async ({ page, client }) => {
  await page.goto(address)
  await client.signIn('Alice')
  // One press moves the row down by one, and the focus goes along, so that further presses would
  // move the same row.
  await row(page, 'Assets').press('ArrowDown')
  await expect(row(page, 'Assets')).toBeFocused()
  expect(await titles(page)).toEqual(['Parts', 'Assets', 'Work Requests'])
  await row(page, 'Work Requests').click()
  const mover = page.getByRole('dialog', { name: 'Move Work Requests' })
  // Work Requests is third, so two steps up make it first. The dialog stays open between them.
  for (let step = 0; step < 2; step++) await mover.getByRole('button', { name: 'Up' }).click()
  expect(await titles(page)).toEqual(['Work Requests', 'Parts', 'Assets'])
  await mover.getByRole('button', { name: 'Done' }).click()

  // Changing the hash leaves the screen without loading the page anew, so the question comes from
  // the app itself. The void keeps the assigned value from being returned.
  await page.evaluate(() => void (location.hash = '/mobile/cards/settings'))
  await page.getByRole('button', { name: 'Stay' }).click()
  await page.getByRole('button', { name: 'Reset' }).click()
  expect(await titles(page)).toEqual(['Assets', 'Parts', 'Work Requests'])
  // The same way out as before, but after the reset nothing is unsaved, so the settings must open
  // without a question.
  await page.evaluate(() => void (location.hash = '/mobile/cards/settings'))
  await expect(page.getByRole('button', { name: 'Open Navigation Settings' })).toBeVisible()
})
