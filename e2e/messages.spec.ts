/*
 * Looks at what the app tells its user: messages that can be swiped away, alerts that take the
 * focus and return it, and banners for new mail. Several tests are about messages being in the
 * way, so they tap what lies near one and check that the tap arrived. Time, browser identity and
 * pointer are changed only where a test depends on them.
 */
import { devices } from '@playwright/test'
import { expect, test } from './client'

test('a message follows the finger and can be pushed away', async ({ page }) => {
  await page.route(/ViewNotFound/, (route) => route.abort())
  await page.goto('/#/page-not-found')
  const message = page.locator('.toast')
  // The start covers it for a moment.
  await message.hover()
  const place = async () => (await message.boundingBox()) ?? { x: 0, y: 0, width: 0 }
  // The place is measured once the message can be hovered, and the moves below count from it.
  const { x, y, width } = await place()

  await page.mouse.move(x + 50, y + 20)
  await page.mouse.down()
  await page.mouse.move(x + 50 + width / 2, y + 20)
  // With 0 digits the two may differ by less than half a pixel, so the message has to keep up with
  // the pointer exactly.
  expect((await place()).x).toBeCloseTo(x + width / 2, 0)
  // The button is let go at 80 percent of the width, 240 pixels for a message of 300, and the
  // message must not spring back.
  await page.mouse.move(x + 50 + width * 0.8, y + 20)
  await page.mouse.up()
  await expect(message).toBeHidden()
})

test.describe('on an iPhone', () => {
  // Only the user agent is replaced; the size of the screen and the touch input stay those of the
  // project.
  test.use({ userAgent: devices['iPhone 15'].userAgent })

  test('a message leaves the way back free', async ({ page, client, isMobile }) => {
    test.skip(!isMobile, 'No phone.')
    await page.goto('/')
    await client.signIn('Theo')
    await page.getByRole('list', { name: 'My Tasks' }).getByRole('link').first().tap()
    await page.getByRole('button', { name: 'Save' }).tap()
    await expect(page.getByText('Saved successfully')).toBeVisible()
    await page.getByRole('button', { name: 'Back' }).tap()
    await expect(page.getByRole('list', { name: 'My Tasks' })).toBeVisible()
    // The message must still be there: otherwise Back might have worked only because it had
    // already gone.
    await expect(page.getByText('Saved successfully')).toBeVisible()
  })
})

test('an alert gives the focus back', async ({ page }) => {
  await page.goto('/')
  await page.getByText('Environment:').click()
  await page.getByRole('textbox').fill('nonsense')
  // Two Tabs lead from the text to Save, and Enter presses it. That is why the focus belongs on
  // Save again when the alert closes.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  const alert = page.getByRole('alertdialog', { name: 'It appears nonsense is invalid.' })
  await expect(alert.getByRole('button')).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('button', { name: 'Save' })).toBeFocused()
})

test('a message that moves away from the keyboard and back catches no tap', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'Messages stay at their place.')
  await page.goto('/#/mobile/cards/vehicle-intake-details')
  await client.signIn('Alice')
  await page.getByRole('button', { name: 'Save' }).tap()
  await expect(page.getByText('Please resolve all errors')).toBeVisible()
  // Focus in a text field stands for the open keyboard, and makes the message move away.
  await page.getByLabel('VIN').focus()

  const condition = page.getByRole('combobox', { name: 'Condition' })
  // Where the message stands while nobody types.
  await page.locator('.component', { has: condition }).evaluate((field) => field.scrollIntoView({ block: 'end' }))
  // The tap takes the focus from the text field, so the message comes back to this very spot. The
  // dialog opens only if the field, not the message, receives the tap.
  await condition.tap()
  await expect(page.getByRole('dialog', { name: 'Select Condition' })).toBeVisible()
})

test('a new message shows wherever its reader is, and leads to it', async ({ page, client }) => {
  // The clock has to be in place before the page loads, so that the page's timers run on it.
  await page.clock.install()
  await page.goto('/#/mobile/cards/create-new-message')
  await client.signIn('Alice')
  // What comes with the first list is no news.
  await expect(page.getByRole('button', { name: /^Profile, \d+ unread/ })).toBeVisible()
  // Alice writes to herself, so one session both sends the message and receives it.
  await page.getByRole('combobox', { name: 'Recipient' }).click()
  await page.getByText('Novak, Alice').click()
  await page.getByLabel('Subject').fill('Fuel pump 3 is out of order')
  await page.getByRole('textbox', { name: 'Message' }).fill('Use the pumps at the North Depot.')
  await page.getByRole('button', { name: 'Send' }).click()
  await expect(page.getByText('Message sent successfully.')).toBeVisible()

  // Jumps 30 seconds ahead, so that the app looks for new messages without the test waiting for
  // it.
  await page.clock.fastForward('00:30')
  const banner = page.getByRole('button', { name: 'Fuel pump 3 is out of order' })
  await banner.focus()
  await page.keyboard.press('Enter')
  await expect(banner).toBeHidden()
  await expect(page.getByLabel('From')).toHaveValue('Alice Novak')
})
