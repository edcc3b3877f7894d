import { expect, test } from './client'

test('people choose what they are told of, and end it', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Theo')
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation', { name: 'Menu' }).getByRole('button', { name: 'Settings' }).click()
  await page.getByRole('button', { name: 'Open Notification Settings' }).click()

  await page.getByRole('button', { name: 'Add' }).click()
  await page.getByRole('combobox', { name: 'Entity' }).click()
  await page.getByRole('option', { name: 'Asset', exact: true }).click()
  const updated = page.getByRole('switch', { name: 'Updated' })
  await updated.click()
  await page.getByRole('button', { name: 'Save' }).click()
  const subscription = page.getByRole('main').getByText('Asset', { exact: true })
  await expect(subscription).toBeVisible()

  await subscription.click()
  await expect(updated).toBeChecked()
  await updated.click()
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('You are not told of any changes yet.')).toBeVisible()
})
