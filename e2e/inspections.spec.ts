/*
 * Follows an inspection from its start, by a driver from her list or by a manager from the asset's
 * screen, to the signature for a repair. The tests go through the menu and the dialog that offers
 * the checklists, then read the title, the steps and the fields of the inspection that opens.
 * Location is granted to the whole file, since the request that starts an inspection must carry
 * it.
 */
import type { Page } from '@playwright/test'
import { expect, openFromMenu, saveRecord, test } from './client'

const yard = { latitude: 46.8, longitude: -92.1 }
test.use({ geolocation: yard, permissions: ['geolocation'] })

const steps = (page: Page, checklist: string) => page.getByRole('list', { name: checklist }).getByRole('listitem')

test('a driver starts the inspection of her vehicle, once', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Dana')
  await openFromMenu(page, 'My Assets')
  const van = page.getByRole('listitem').filter({ hasText: '1205' })
  await van.getByRole('button', { name: 'Start New Inspection' }).click()
  const choice = page.getByRole('dialog', { name: 'Start New Inspection' })
  // OK without a choice must leave the dialog open, because the test goes on in the same one.
  await choice.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Please choose a checklist first.')).toBeVisible()

  await choice.getByRole('button', { name: 'Before the First Trip' }).click()
  const started = page.waitForRequest('**/startinspection')
  // The wait for the request was set up before this click, or a quick request could be missed. The
  // second click must not start a second inspection, which the count of 1 at the end proves.
  await choice.getByRole('button', { name: 'OK' }).dblclick()
  expect((await started).postDataJSON()).toMatchObject(yard)
  await expect(page).toHaveTitle(/Before the First Trip 1205/)
  await expect(steps(page, 'Before the First Trip')).toHaveText([/Lights/, /Mirrors/, /Tires/, /Leaks/])

  await openFromMenu(page, 'Inspections')
  await expect(page.getByRole('listitem').filter({ hasText: '1205' })).toHaveCount(1)
})

test('a manager has an asset inspected from its screen', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'A phone starts them from the list.')
  await page.goto('/')
  await client.signIn('Maya')
  // The asset is opened from the list both times, since the first one stops at a message and
  // offers no dialog.
  const open = async (asset: RegExp) => {
    await openFromMenu(page, 'Assets')
    await page.getByRole('link', { name: asset }).click()
    await page.getByRole('button', { name: 'Start New Inspection' }).click()
  }
  await open(/^3102/)
  await expect(page.getByText('This asset does not have any inspection checklists assigned.')).toBeVisible()

  await open(/^1102/)
  const choice = page.getByRole('dialog', { name: 'Checklists' })
  await choice.getByRole('button', { name: 'Winter Inspection' }).click()
  await choice.getByRole('button', { name: 'OK' }).click()
  await expect(page).toHaveTitle(/Winter Inspection 1102/)
  await expect(steps(page, 'Winter Inspection').filter({ hasText: 'Not Started' })).toHaveCount(5)
  await expect(page.getByLabel('Site')).toHaveValue('North Depot')
  // Nothing has been found in a new inspection, so there is no repair to sign for and the field is
  // missing altogether.
  await expect(page.getByLabel('Repair Statement')).toHaveCount(0)
})

test('somebody signs for the repair of what was found, in words of their own', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  const open = async () => {
    await openFromMenu(page, 'Inspections')
    await page.getByRole('link', { name: /1101/ }).click()
  }
  await open()
  await expect(page.getByLabel('Defects')).toHaveValue('2')
  const statement = page.getByLabel('Repair Statement')
  await expect(statement).toHaveValue(/^I consider that the defects .* roadworthy condition$/)
  await statement.click()
  // Nothing has been typed, so nobody asks.
  await open()

  // Filling replaces the whole proposed sentence. The test opens the inspection again after
  // saving, to see that the proposal does not come back over these words.
  await statement.fill('New battery, new wipers.')
  await page.getByRole('combobox', { name: 'Signed By' }).click()
  await page.getByRole('option', { name: 'Theo Lindqvist' }).click()
  await saveRecord(page)
  await open()
  await expect(page.getByRole('combobox', { name: 'Signed By' })).toHaveText('Theo Lindqvist')
  await expect(statement).toHaveValue('New battery, new wipers.')
})
