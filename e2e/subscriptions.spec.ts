/*
 * One user subscribes to updates of assets, a colleague changes one in a page of her own, and the
 * first is told of it. Afterwards the subscription is switched off again. The message arrives by
 * asking at intervals, so the test moves a faked clock instead of waiting.
 */
import { expect, openFromMenu, saveRecord, test } from './client'

test('people are told what colleagues change, for as long as they want to be', async ({ page, client }) => {
  // Installed before the page loads, so that the timers the client sets from the start run on the
  // faked clock.
  await page.clock.install()
  await page.goto('/')
  await client.signIn('Theo')
  await openFromMenu(page, 'Settings')
  await page.getByRole('button', { name: 'Open Notification Settings' }).click()

  await page.getByRole('button', { name: 'Add' }).click()
  await page.getByRole('combobox', { name: 'Entity' }).click()
  await page.getByRole('option', { name: 'Asset', exact: true }).click()
  const updated = page.getByRole('switch', { name: 'Updated' })
  await updated.click()
  await page.getByRole('button', { name: 'Save' }).click()
  const subscription = page.getByRole('main').getByText('Asset', { exact: true })
  await expect(subscription).toBeVisible()

  const maya = await client.invite('Maya', '/#/mobile/cards/assets-list')
  await maya.getByRole('list', { name: 'Assets' }).getByRole('link').first().click()
  await maya.getByLabel('Name').fill('Spare Pickup')
  await saveRecord(maya)
  // Until the client asks for messages again.
  await page.clock.fastForward(30_000)
  await expect(page.getByText(/^Asset .* was updated$/)).toBeVisible()

  await subscription.click()
  // Opening the entry again shows that the switch was stored. Turning it off then leaves no
  // subscription at all.
  await expect(updated).toBeChecked()
  await updated.click()
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('You are not told of any changes yet.')).toBeVisible()
})
