/*
 * Works through the checklists of a task in progress as a technician, and adds a field to one of
 * their steps as a manager. Both tests reach the checklists through the same two helpers, which
 * open the task and then one list by name. The step Parking Brake belongs to two checklists, and
 * the first test depends on that: what is completed in one must show in the other.
 */
import type { Page } from '@playwright/test'
import { expect, openFromMenu, openRecord, test } from './client'

/** They stand below the form, and show once they have come into sight. */
const checklistsOf = (page: Page) => page.locator('[data-title="Checklists"]')

async function openTask(page: Page) {
  // The pattern wants "In Progress" after "brake", so a brake task in another state isn't opened
  // by mistake.
  await openRecord(page, 'Tasks', 'brake', /brake.*In Progress/)
  await checklistsOf(page).scrollIntoViewIfNeeded()
}

async function openChecklist(page: Page, name: string) {
  // Asking for a collapsed button keeps the click from closing a list that is already open. In
  // that case it would wait and fail, so call this once per list after each page load.
  await checklistsOf(page).getByRole('button', { name, expanded: false }).click()
  return page.getByRole('list', { name })
}

test('a technician works through the checklists of a task, which share a step', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Theo')
  await openTask(page)
  const checklists = checklistsOf(page)
  await checklists.getByRole('button', { name: 'Start Before It Leaves' }).click()
  const leaving = await openChecklist(page, 'Before It Leaves')
  await expect(leaving.getByRole('button', { name: 'Complete Lights' })).toBeVisible()

  const brakeCheck = await openChecklist(page, 'Brake Check')
  const parkingBrake = brakeCheck.getByRole('listitem').filter({ hasText: 'Parking Brake' })
  // The anchor leaves out "Start Parking Brake" and "Complete Parking Brake", whose names contain
  // the same words.
  await parkingBrake.getByRole('button', { name: /^Parking Brake/ }).click()
  // A step can be opened and read before it is started, but its fields take input only after
  // Start.
  await expect(parkingBrake.getByLabel('Clicks to Full Stop')).not.toBeEditable()
  await parkingBrake.getByRole('button', { name: 'Start Parking Brake' }).click()
  await parkingBrake.getByLabel('Clicks to Full Stop').fill('6')
  await parkingBrake.getByLabel('Remarks').fill('Cable is new')
  await parkingBrake.getByRole('button', { name: 'Save' }).click()

  await parkingBrake.getByRole('button', { name: 'Complete Parking Brake' }).click()
  await brakeCheck.getByRole('button', { name: 'Start Brake Lines' }).click()
  await brakeCheck.getByRole('button', { name: 'Complete Brake Lines' }).click()
  // No button completes the checklist as such. It counts as completed once Parking Brake and Brake
  // Lines are.
  await expect(checklists.getByRole('button', { name: 'Brake Check is completed' })).toBeVisible()

  // From here on the page shows what the service has stored. The lists are closed again after a
  // reload, so they have to be opened anew, while the locators from above still fit.
  await page.reload()
  await checklists.scrollIntoViewIfNeeded()
  await expect(checklists.getByRole('button', { name: 'Brake Check is completed' })).toBeVisible()
  await openChecklist(page, 'Before It Leaves')
  // Nobody touched this step here: it was completed in Brake Check, and the shared step carries
  // that over.
  await expect(leaving.getByRole('button', { name: 'Parking Brake is completed' })).toBeVisible()
  await openChecklist(page, 'Brake Check')
  await parkingBrake.getByRole('button', { name: /^Parking Brake/, expanded: false }).click()
  await expect(parkingBrake.getByLabel('Clicks to Full Stop')).toHaveValue('6')
  await expect(parkingBrake.getByLabel('Remarks')).toHaveValue('Cable is new')
})

test('a manager adds a field to a step, and it shows in the task', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Checklists')
  // The way leads from the checklist to its step and from there to the step's own record, which
  // holds the custom fields.
  await page.getByRole('link').filter({ hasText: 'Brake Check' }).click()
  await page.getByRole('link').filter({ hasText: 'Brake Lines' }).click()
  await page.getByRole('button', { name: 'Open Brake Lines' }).click()
  const fields = page.locator('[data-title="Custom Fields"]')
  await fields.scrollIntoViewIfNeeded()
  await fields.getByRole('button', { name: 'Add Custom Field' }).click()
  await fields.getByLabel('Name').fill('Pressure')
  await fields.getByRole('combobox', { name: 'Type' }).click()
  await page.getByRole('option', { name: 'Numeric' }).click()
  await fields.getByRole('button', { name: 'Save' }).click()
  await expect(fields.getByRole('button', { name: /^Pressure/ })).toBeVisible()

  await openTask(page)
  const brakeCheck = await openChecklist(page, 'Brake Check')
  await brakeCheck.getByRole('button', { name: /^Brake Lines/, expanded: false }).click()
  // The field was added to the step and not to this task, yet the existing task shows it.
  await expect(brakeCheck.getByLabel('Pressure')).toBeVisible()
})
