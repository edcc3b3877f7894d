import type { Page } from '@playwright/test'
import { expect, openFromMenu, test } from './client'

async function openAsset(page: Page, number: string) {
  await openFromMenu(page, 'Assets')
  const search = page.getByRole('searchbox', { name: 'Search' })
  await search.fill(number)
  await search.press('Enter')
  await page.getByRole('list', { name: 'Assets' }).getByRole('link').filter({ hasText: number }).click()
}

async function setStatus(page: Page, status: string, disposition?: string) {
  await page.getByRole('combobox', { name: 'Status', exact: true }).click()
  await page.getByRole('option', { name: status, exact: true }).click()
  if (disposition) await page.getByRole('option', { name: disposition, exact: true }).click()
}

const save = (page: Page) =>
  page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Save' }).click()

test('an asset leaves the fleet once its last work is closed', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openAsset(page, '1101')
  await setStatus(page, 'Inactive')
  await save(page)
  await expect(page.getByText('Before this Asset can be set to Inactive')).toBeVisible()
  const request = page.getByRole('alert').getByRole('link')
  const address = await request.getAttribute('href')

  const colleague = await client.invite('Theo', `/${address}`)
  await setStatus(colleague, 'Closed', 'Not Needed')
  await save(colleague)
  await expect(colleague.getByText('Saved successfully')).toBeVisible()

  await save(page)
  await expect(page.getByText('Saved successfully')).toBeVisible()
  await expect(request).toBeHidden()
  await page.reload()
  await expect(page.getByRole('combobox', { name: 'Status', exact: true })).toHaveText('Inactive')
})
