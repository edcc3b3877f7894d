/*
 * Takes the stocking levels of one part through a round trip, from one pair of limits for every
 * month to monthly limits and back, and then adds and changes a part's location in its storeroom.
 * The first test checks what was stored by opening the row again after a save, so its steps build
 * on each other and can't be reordered. On a phone it ends at the notice that the levels need the
 * browser.
 */
import { choose, expect, openRecord, showBlock, test } from './client'

test('a single stocking level becomes twelve and one again', async ({ page, client, isMobile }) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openRecord(page, 'Storerooms', 'Small Parts Store')
  const levels = await showBlock(page, 'Stocking Levels')
  if (isMobile) {
    await expect(levels).toContainText('Part Stocking Levels are only available through the browser.')
    return
  }

  // Locators look their element up at each use, so these keep working after a save when the row is
  // clicked and the editor opened again.
  const row = levels.getByRole('row', { name: /ZAH-1000/ })
  const editor = page.getByRole('region', { name: 'Stocking Levels for ZAH-1000' })
  const quantity = (name: string) => editor.getByLabel(name, { exact: true })
  const save = () => editor.getByRole('button', { name: 'Save' }).click()

  await row.click()
  await quantity('Minimum Quantity, Every Month').fill('5')
  await quantity('Maximum Quantity, Every Month').fill('8')
  await editor.getByRole('button', { name: 'Monthly' }).click()
  // Switching to Monthly hands the single pair down to the months: December shows 8 although
  // nobody typed it there.
  await expect(quantity('Maximum Quantity, December')).toHaveValue('8')
  await quantity('Minimum Quantity, December').fill('9')
  // Moving the focus to another field is enough to bring up the message, before any save: December
  // now has minimum 9 above maximum 8.
  await quantity('Minimum Quantity, November').click()
  await expect(editor.getByText('Maximum cannot be less than minimum')).toBeVisible()
  await quantity('Maximum Quantity, December').fill('12')
  await save()
  await expect(row).toContainText('Yes')

  await row.click()
  await expect(quantity('Minimum Quantity, December')).toHaveValue('9')
  await editor.getByRole('button', { name: 'Single' }).click()
  await quantity('Minimum Quantity, Every Month').fill('6')
  await quantity('Maximum Quantity, Every Month').fill('7')
  await save()
  const question = page.getByRole('alertdialog', { name: 'Are you sure?' })
  // Cancel leaves December's 9 in place, yet the 6 typed for every month is not lost: the next
  // save asks again, and OK stores it.
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(quantity('Minimum Quantity, December')).toHaveValue('9')
  await save()
  await question.getByRole('button', { name: 'OK' }).click()
  await expect(row).toContainText('No')

  await row.click()
  await expect(quantity('Minimum Quantity, Every Month')).toHaveValue('6')
})

test('the places of a part in its storeroom are added and changed', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openRecord(page, 'Part Inventory', 'OF-1040')
  const places = await showBlock(page, 'Locations')
  const save = () => places.getByRole('button', { name: 'Save' }).click()
  const rows = places.getByRole('listitem')

  await places.getByRole('button', { name: 'Add Location' }).click()
  await save()
  await expect(page.getByText('Please select a location.')).toBeVisible()
  await choose(page, 'Location', 'Shelf B')
  await save()
  // An array also fixes the number of entries, so exactly one location may be listed, and the
  // refused save above must not have added another.
  await expect(rows).toHaveText([/Shelf B/])

  // This click needs a single button across the whole list, which holds while there is one
  // location with one button.
  await rows.getByRole('button').click()
  await choose(page, 'Location', 'Bin 2')
  await save()
  await expect(rows).toHaveText([/Bin 2/])
})
