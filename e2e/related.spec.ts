/*
 * Covers the blocks of related records on a record's page. One test adds a task through such a
 * block, opens it from there and expects to return to the same spot; the other brings the edge of
 * a block into view and expects it to load without further action.
 */
import { expect, openFromMenu, saveRecord, showBlock, test } from './client'

test('work is added to a work order, found there again and opened from it', async ({ page, client, isMobile }) => {
  await page.goto('/')
  await client.signIn('Theo')
  await openFromMenu(page, 'Work Orders')
  const orders = page.getByRole('list', { name: 'Work Orders' }).getByRole('link')
  await orders.filter({ hasText: 'Scheduled' }).first().click()
  await expect(page.locator('[aria-current=step]')).toContainText('Scheduled')

  const tasks = await showBlock(page, 'Tasks')
  await tasks.getByRole('button', { name: 'Add Task' }).click()
  await page.getByLabel('Task', { exact: true }).fill('Grease the hinges')
  await saveRecord(page)
  await page.getByRole('button', { name: 'Back' }).click()

  await tasks.scrollIntoViewIfNeeded()
  const task = tasks.getByRole('link', { name: 'Grease the hinges' })
  // Opens the task by touch on a phone and by keyboard elsewhere, so both ways are covered between
  // the devices.
  await (isMobile ? task.tap() : task.press('Enter'))
  await expect(page.getByLabel('Task', { exact: true })).toHaveValue('Grease the hinges')

  // Whoever goes through the tasks one by one need not look for the next one each time.
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(task).toBeInViewport()
})

test('a block of which only the upper edge can be seen loads by itself', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'All of it fits into the window.')
  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Maya')
  await page.getByRole('listitem').getByRole('link').first().click()
  const block = page.locator('[data-title="PM Status"]')
  const outline = block.getByRole('status', { name: 'Loading' })
  // Makes sure that the block hasn't loaded yet; otherwise the missing outline below would prove
  // nothing.
  await expect(outline).toBeAttached()
  // The form above the block pushes it out of view again as long as it grows.
  await expect(async () => {
    await block.evaluate((element) => {
      const screen = element.closest('.screen-body')
      const { bottom = 0 } = screen?.getBoundingClientRect() ?? {}
      // Puts the block's top 30 pixels above the lower edge of the scrolling area. With that edge
      // at 800 and the block at 1200 it scrolls by 1200 - 800 + 30 = 430, and the block's top ends
      // at 770.
      screen?.scrollBy(0, element.getBoundingClientRect().top - bottom + 30)
    })
    // A short limit, so that a try which the growing form has spoiled ends after a second and
    // toPass can scroll again.
    await expect(outline).not.toBeAttached({ timeout: 1000 })
  }).toPass()
})
