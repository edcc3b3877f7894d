import { expect, openRecord, saveRecord, test } from './client'

test('two colleagues change one asset, and neither loses anything', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '2203')
  const notes = page.getByLabel('Notes', { exact: true })
  await notes.fill('Squeals when cold')

  const alice = await client.invite('Alice', page.url())
  await alice.getByLabel('License Plate').fill('MN 4711')
  await saveRecord(alice)

  // Typed into a block with a button of its own, which nobody presses.
  await page.locator('[data-title="Meter Readings"]').scrollIntoViewIfNeeded()
  const odometer = page.getByRole('region', { name: 'Odometer' })
  await odometer.getByLabel('Update Meter Reading').fill('200000')
  await odometer.getByLabel('Reading Time').fill('')
  const save = page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Save' })
  await save.click()
  await expect(page.getByText('The new meter reading:')).toBeVisible()
  await expect(page.getByText('Everything else is saved.')).toBeVisible()
  await odometer.getByLabel('Reading Time').fill(new Date().toLocaleString('sv').slice(0, 16).replace(' ', 'T'))
  await saveRecord(page)

  await page.reload()
  await expect(notes).toHaveValue('Squeals when cold')
  await expect(page.getByLabel('License Plate')).toHaveValue('MN 4711')
  await page.locator('[data-title="Meter Readings"]').scrollIntoViewIfNeeded()
  await expect(odometer).toContainText(/Current Reading:\s*200000/)
})
