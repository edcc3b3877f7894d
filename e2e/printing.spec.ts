/*
 * Two tests look at what the page becomes when it is printed: a record with its blocks, and a list
 * too long for paper. The print helper plays the part of the browser, firing the event before
 * printing and then switching to the print styles.
 */
import type { Page } from '@playwright/test'
import { expect, openRecord, test } from './client'

/** From Ctrl+P to the paper, which shows in place of the screen. */
async function print(page: Page) {
  // The replacement must be in place before the keys are pressed. It opens no dialog and only
  // tells the page that printing begins.
  await page.evaluate(() => (window.print = () => dispatchEvent(new Event('beforeprint'))))
  await page.keyboard.press('Control+p')
  await page.emulateMedia({ media: 'print' })
}

test('a truck is printed in words, with what nobody has scrolled to', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '1101')
  const history = page.locator('[data-title="Work History"]')
  // The browser's own search finds it.
  await expect(history.getByRole('heading', { name: 'Work History' })).toBeAttached()
  // Nobody has scrolled to the block, so its heading is there but its rows are not. Printing has
  // to fetch them.
  await expect(history).not.toContainText('WO-981')

  await print(page)
  await expect(history).toContainText('WO-981')
  await expect(page.getByText('Not loaded yet')).toHaveCount(0)
  await expect(page.getByRole('tab')).toHaveCount(0)
  await expect(page.getByText('Straight Line')).toBeVisible()
  await expect(page.getByRole('textbox', { name: 'Make' })).toBeHidden()
  // On paper the input gives way to an element that carries the same value.
  await expect(page.locator('.input-frame', { hasText: 'Make' }).locator('.words')).toHaveValue('Dunmere')

  // The replaced print function never fires this event, so it is sent by hand, and the media is
  // set back as well.
  await page.evaluate(() => dispatchEvent(new Event('afterprint')))
  await page.emulateMedia({ media: 'screen' })
  await expect(page.getByRole('textbox', { name: 'Make' })).toBeVisible()
})

test('a long list says on paper how much of it stands there', async ({ page, client, isMobile }) => {
  await page.goto('/#/mobile/cards/asset-costs-list')
  await client.signIn('Maya')
  // Rows with amounts must have arrived before printing starts.
  await expect(page.getByText('$').first()).toBeVisible()
  await print(page)
  // How many rows a phone has loaded can vary, while a desktop has exactly 100.
  await expect(page.getByText(isMobile ? /^Rows 1–\d+ of 50,000/ : /^Rows 1–100 of 50,000/)).toBeVisible()
  if (!isMobile) await expect(page.locator('tbody tr')).toHaveCount(100)
})
