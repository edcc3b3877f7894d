/*
 * Drives the GL Specifications block of an asset in the browser, first as somebody who may change
 * it and then as somebody who may only read it. The helpers at the top find a field by its label
 * and bring the block into view, which has to happen again after a reload. The first test lets one
 * save fail and repeats it, so the same choices go through both outcomes.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openRecord, save, saveRecord, showBlock, test } from './client'

const field = (page: Page, name: string) => page.getByRole('combobox', { name })

const showValues = (page: Page) => showBlock(page, 'GL Specifications')

async function openAsset(page: Page, number: string) {
  await openRecord(page, 'Assets', number)
  await showValues(page)
}

test('the GL values of an asset are saved with it, and what could not be saved is told and stays', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openAsset(page, '1101')
  await expect(field(page, 'Fund')).toContainText('510 Fleet Services')
  await choose(page, 'Cost Center', '4200 Parks')
  await choose(page, 'Fund', '100 General Fund')

  // Only the creation of GL values is made to fail, so the test can tell this message from the
  // general one for success.
  await client.behave({ fail: { 'accounting/assetglspecvalues/create': 500 } })
  await save(page)
  await expect(page.getByText('The GL values could not be saved:')).toBeVisible()
  await expect(page.getByText('Saved successfully')).toBeHidden()
  await expect(field(page, 'Cost Center')).toContainText('4200 Parks')

  await client.behave()
  await saveRecord(page)
  // The reload drops what the page still holds, so the two values below must come from the
  // service.
  await page.reload()
  await showValues(page)
  await expect(field(page, 'Fund')).toContainText('100 General Fund')
  await expect(field(page, 'Cost Center')).toContainText('4200 Parks')
})

test('whoever may only read an asset finds its GL values locked', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/my-assets')
  await client.signIn('Dana')
  await page.getByRole('list', { name: 'My Assets' }).getByRole('link').first().click()
  await showValues(page)
  await expect(field(page, 'Fund')).toHaveAttribute('aria-readonly', 'true')
})
