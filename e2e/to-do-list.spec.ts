/*
 * Follows a technician through the to-do list of a work order in progress: one item is ticked,
 * another added and described. A reload at the end shows that both the tick and the description
 * were stored.
 */
import { expect, openFromMenu, showBlock, test } from './client'

test('a technician ticks off what is done on a work order, adds an item and describes it', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Theo')
  await openFromMenu(page, 'Work Orders')
  const orders = page.getByRole('list', { name: 'Work Orders' }).getByRole('link')
  await orders.filter({ hasText: 'In Progress' }).first().click()

  const block = await showBlock(page, 'To Do')
  const roadTest = block.getByRole('checkbox', { name: 'Road test' })
  await roadTest.click()
  await expect(roadTest).toBeChecked()

  await block.getByRole('button', { name: 'Add To Do Item' }).click()
  await block.getByLabel('Name').fill('Grease the hinges')
  await block.getByRole('button', { name: 'Save' }).click()
  const hinges = block.getByRole('listitem').filter({ hasText: 'Grease the hinges' })
  await expect(hinges.getByRole('checkbox')).not.toBeChecked()

  const name = hinges.getByRole('button', { name: 'Grease the hinges' })
  await name.click()
  await hinges.getByLabel('Description').fill('Both doors')
  await hinges.getByRole('button', { name: 'Save' }).click()
  // The item folds up once its description is saved; without this wait the reload could overtake
  // the request.
  await expect(name).toHaveAttribute('aria-expanded', 'false')

  // Locators search anew at each use, so those from before the reload still find their elements.
  await page.reload()
  await block.scrollIntoViewIfNeeded()
  await expect(roadTest).toBeChecked()
  await name.click()
  await expect(hinges.getByLabel('Description')).toHaveValue('Both doors')
})
