/*
 * Follows one technician through clocking in, an hour of work and clocking out, by what the button
 * is called and what the popover shows.
 */
import { expect, test } from './client'

test('whoever clocks in sees the time run until they clock out', async ({ page, client }) => {
  // The clock is replaced before the page loads, so that the page's own timers obey the jump
  // further down.
  await page.clock.install()
  await page.goto('/')
  await client.signIn('Theo')
  const button = page.getByRole('button', { name: 'Timeclock' })
  const popover = page.getByRole('dialog', { name: 'Timeclock' })

  await button.click()
  await popover.getByText('L20 - Training').click()
  await expect(page.getByText('Clocked in!')).toBeVisible()
  await expect(button).toHaveAccessibleName('Timeclock, clocked in')

  // The replaced clock keeps running after the jump, so only hours and minutes are compared.
  await page.clock.fastForward('01:05:00')
  await button.click()
  await expect(popover.getByRole('timer')).toHaveText(/^1:05:/)
  await page.keyboard.press('Escape')
  await expect(popover).toBeHidden()
  await expect(button).toBeFocused()

  await button.click()
  await popover.getByText('Clock Out').click()
  await expect(page.getByText('Clocked out!')).toBeVisible()
  await expect(button).toHaveAccessibleName('Timeclock')
})
