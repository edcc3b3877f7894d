/*
 * Adds a step to a checklist and checks that its type, which could be changed until then, is
 * locked afterwards.
 */
import { expect, openFromMenu, saveRecord, test } from './client'

test('the type of a checklist is settled with its first step', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Checklists')
  await page.getByRole('link').filter({ hasText: 'Summer Inspection' }).click()
  const type = page.getByRole('combobox', { name: 'Checklist Type' })
  // Without this check, a type that was locked from the start would pass the test, too.
  await expect(type).toBeEditable()

  await page.getByRole('button', { name: 'Add Checklist Step' }).click()
  await page.getByLabel('Position').fill('1')
  await page.getByRole('combobox', { name: 'Step' }).click()
  await page.getByRole('option', { name: 'Tires' }).click()
  await saveRecord(page)
  // The type stands on the checklist's own screen, not on that of the step.
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Tires' })).toBeVisible()
  await expect(type).not.toBeEditable()
})
