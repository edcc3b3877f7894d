/*
 * Three tests for phones only, each skipped on a desktop. They compare the places of elements on
 * the screen, or tap at a place, to show that the system's bars and the app's messages cover no
 * buttons and that a second tap doesn't fall through to a list. Each signs in as Maya and works
 * from the list of assets.
 */
import type { Locator } from '@playwright/test'
import { expect, save, test } from './client'

/**
 * Heights in pixels of the bars at the top and the bottom, different so that mixing them up would
 * show.
 */
const [above, below] = [48, 24]

test("nothing to press lies under a phone's own bars", async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'A desktop keeps the page clear by itself.')
  const height = page.viewportSize()?.height ?? 0
  // As the app tells it on Android.
  await page.addInitScript(
    ([top, bottom]) =>
      document.addEventListener('DOMContentLoaded', () => {
        document.documentElement.style.setProperty('--safe-area-inset-top', `${top}px`)
        document.documentElement.style.setProperty('--safe-area-inset-bottom', `${bottom}px`)
      }),
    [above, below],
  )
  // Panels may still be moving when they are measured, so the whole round is repeated until every
  // target is clear. On a screen 800 pixels high, a target has to lie between 48 and 776.
  const expectClear = (...targets: Locator[]) =>
    expect(async () => {
      for (const target of targets) {
        const box = await target.boundingBox()
        expect(box?.y).toBeGreaterThanOrEqual(above)
        // An element without a box counts as lying at the very bottom, which fails the check
        // rather than passing it.
        expect((box?.y ?? height) + (box?.height ?? 0)).toBeLessThanOrEqual(height - below)
      }
    }).toPass()

  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Maya')
  const menu = page.getByRole('button', { name: 'Menu' })
  await expectClear(menu, page.getByRole('searchbox', { name: 'Search' }))
  await menu.click()
  await expectClear(page.getByRole('navigation', { name: 'Menu' }).getByRole('textbox', { name: 'Search' }))
  await page.keyboard.press('Escape')

  await page.getByRole('list', { name: 'Assets' }).getByRole('link').first().click()
  // Within this test the name stands for the button and hides the imported save function.
  const save = page.getByRole('button', { name: 'Save' })
  await expectClear(page.getByRole('button', { name: 'Back' }), save)
  await page.getByRole('combobox', { name: 'Status' }).first().click()
  const choice = page.getByRole('dialog', { name: 'Select Status' })
  await expectClear(choice.getByRole('heading'), choice.getByRole('button', { name: 'Cancel' }))
  await choice.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Photo' }).click()
  await expectClear(page.getByRole('button', { name: 'Cancel' }))
})

test('what has just been said covers nothing to choose from at the foot of a phone', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(!isMobile, 'A desktop shows the choice in the middle.')
  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Maya')
  await page.getByRole('list', { name: 'Assets' }).getByRole('link').first().click()
  await save(page)
  // The message is kept as a locator, since its progress bar is paused next and its box is
  // measured later.
  const said = page.locator('.toast', { hasText: 'Saved successfully' })
  // On a busy machine, its seconds would be over before the choice is there.
  await said.locator('.progress').evaluate((time) => time.getAnimations().forEach((run) => run.pause()))
  await page.getByRole('button', { name: 'Photo' }).click()
  const choice = page.getByRole('button', { name: /Take Photo|using Camera/ })
  // It slides in.
  await choice.scrollIntoViewIfNeeded()
  const [words, button] = [await said.boundingBox(), await choice.boundingBox()]
  // The lower edge of the message may touch the button but not pass it. If either has no box,
  // Infinity or 0 makes the check fail.
  expect((words?.y ?? Infinity) + (words?.height ?? 0)).toBeLessThanOrEqual(button?.y ?? 0)
})

test('a double tap on a field chooses nothing in the list that it opens', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'A desktop opens the list beside the field.')
  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Maya')
  await page.getByRole('list', { name: 'Assets' }).getByRole('link').first().click()
  const system = page.getByRole('combobox', { name: 'System' }).first()
  await system.scrollIntoViewIfNeeded()
  // The place is measured once, before the first tap. The second tap must hit the same spot even
  // if the list already covers the field by then.
  const { x, y, width, height } = (await system.boundingBox())!
  // On its arrow, which opens the list as well.
  for (let tap = 1; tap <= 2; tap++) await page.touchscreen.tap(x + width + 15, y + height / 2)
  await expect(page.getByRole('dialog', { name: 'Select System' })).toBeVisible()
  await page.keyboard.press('Escape')
  // Had the second tap landed on an entry, its name would stand here.
  await expect(system).toHaveText('')
})
