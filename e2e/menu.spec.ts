/*
 * Opens the menu by keyboard on a computer and by a drag on a phone, and follows where the focus
 * goes. The keyboard test is one chain: each key goes to whatever has the focus, so a focus that
 * is lost in one step breaks the next.
 */
import { expect, test } from './client'

test('the menu opens a screen by keyboard alone, and gives the focus back when it is closed', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Without a keyboard.')
  const menu = page.getByRole('navigation', { name: 'Menu' })
  await page.goto('/')
  await client.signIn('Alice')
  await expect(page).toHaveTitle('Assets | Vantrel')

  // The first Tab after signing in must reach the menu button, which Enter then opens.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(menu.getByRole('textbox', { name: 'Search' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(menu).toBeHidden()
  await expect(page.getByRole('button', { name: 'Menu' })).toBeFocused()

  // No click is needed here, because Escape has put the focus back on the button.
  await page.keyboard.press('Enter')
  await page.keyboard.type('work orders')
  await page.keyboard.press('Enter')
  await expect(menu).toBeHidden()
  await expect(page).toHaveTitle('Work Orders | Vantrel')
  await expect(page.getByRole('main')).toBeFocused()

  await page.getByRole('button', { name: 'Menu' }).press('Enter')
  await expect(menu.getByRole('textbox', { name: 'Search' })).toHaveValue('')
  await page.keyboard.type('work r')
  // Down twice and up once ends on the first result, which shows that the arrows move in both
  // directions.
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowUp']) await page.keyboard.press(key)
  await expect(menu.getByRole('link', { name: 'Work Requests' }).first()).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page).toHaveTitle('Work Requests | Vantrel')
  await expect(page.getByRole('main')).toBeFocused()
})

test('the menu follows the finger', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'Without a finger.')
  const menu = page.getByRole('navigation', { name: 'Menu' })
  await page.goto('/')
  await client.signIn('Theo')
  await expect(page).toHaveTitle('My Tasks | Vantrel')

  // The drag starts two pixels from the left edge, where the closed menu is pulled out.
  await page.mouse.move(2, 400)
  await page.mouse.down()
  await page.mouse.move(250, 400, { steps: 5 })
  await page.mouse.up()
  // Nothing can be tapped until the menu has come to rest.
  await expect(menu.getByRole('textbox', { name: 'Search' })).toBeInViewport({ ratio: 1 })
  await expect(page.locator('.no-pointer-events--children')).toHaveCount(0)
  await menu.getByRole('link', { name: 'Work Orders' }).click()
  await expect(menu).toBeHidden()
  await expect(page).toHaveTitle('Work Orders | Vantrel')
})
