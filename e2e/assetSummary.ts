import type { Page } from '@playwright/test'
import { type Client, test } from './client'

/** Signs a manager in and chooses asset 1101 in a table of assets, whose summary then stands beside it. */
export async function showAssetSummary({ page, client, isMobile }: { page: Page; client: Client; isMobile: boolean }) {
  test.skip(isMobile, 'Phones have the touch list.')
  await page.goto('/#/mobile/cards/asset-costs-list')
  await client.signIn('Maya')
  const grid = page.getByRole('grid')
  await grid.getByRole('button', { name: 'Asset', exact: true }).click()
  await grid.getByRole('row').filter({ hasText: '1101' }).first().click()
}
