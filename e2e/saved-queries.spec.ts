/*
 * Two people open the saved query 'Still Driving' from the list of queries, each in a test of
 * their own. Its owner renames it, changes the value of its first condition and then follows it
 * into the list of assets, where its effect shows in the rows. The other person finds the old name
 * and condition on the same card, so neither test may see what the other has saved.
 */
import { expect, saveRecord, test } from './client'

test('the owner changes a saved query, uses it in the list, and sees it there from its card', async ({
  page,
  client,
}) => {
  await page.goto('/#/mobile/cards/queries-list')
  await client.signIn('Theo')
  await page.getByRole('listitem').filter({ hasText: 'Still Driving' }).getByRole('link').click()
  const name = page.getByRole('textbox', { name: 'Name' })
  await expect(name).toHaveValue('Still Driving')
  await name.fill('Standing Still')
  const condition = page.getByRole('group', { name: 'Conditions' }).getByRole('listitem').first()
  // A condition reads as field, operator and value, as in 'Disposition Equals In Service', so the
  // last combobox is the value.
  await condition.getByRole('combobox').last().click()
  await page.getByRole('option', { name: 'Out of Service' }).click()
  await saveRecord(page)

  await page.getByRole('button', { name: 'View in Context' }).click()
  const rows = page.getByRole('list', { name: 'Assets' }).getByRole('listitem')
  const inService = rows.filter({ hasText: 'In Service' })
  // Waiting for a matching row comes first, because a count of zero would also hold for a list
  // that is still empty.
  await expect(rows.first()).toContainText('Out of Service')
  await expect(inService).toHaveCount(0)

  const filter = page.getByRole('button', { name: 'Filter' })
  await filter.click()
  await page.getByRole('menuitem', { name: 'Clear' }).click()
  // Rows in service have to come back here, or their absence after the next choice would prove
  // nothing.
  await expect(inService.first()).toBeVisible()
  await filter.click()
  await page.getByRole('menuitem', { name: 'Standing Still' }).click()
  await expect(inService).toHaveCount(0)
  await expect(rows.first()).toContainText('Out of Service')
})

test('others see a saved query locked', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/queries-list')
  await client.signIn('Maya')
  await page.getByRole('listitem').filter({ hasText: 'Still Driving' }).getByRole('link').click()
  await expect(page.getByRole('textbox', { name: 'Name' })).not.toBeEditable()
  await expect(page.getByLabel('Filters')).toHaveValue('Disposition Equals In Service')
  await expect(page.getByRole('button', { name: /View in Context|Save|Add Filter/ })).toHaveCount(0)
})
