import type { Page } from '@playwright/test'
import { expect, openFromMenu } from './client'

export async function openAsset(page: Page, number: string) {
  await openFromMenu(page, 'Assets')
  const search = page.getByRole('searchbox', { name: 'Search' })
  await search.fill(number)
  await search.press('Enter')
  await page.getByRole('list', { name: 'Assets' }).getByRole('link').filter({ hasText: number }).click()
}

/** What belongs to an asset is read as it comes into view: scrolls from one list to the next until this one is there. */
export async function showList(page: Page, name: string) {
  const list = page.getByRole('region', { name })
  const next = page.locator('.lower-blocks').getByRole('status', { name: 'Loading' }).first()
  await expect(async () => {
    if (!(await list.isVisible())) await next.scrollIntoViewIfNeeded({ timeout: 1000 })
    await expect(list).toBeVisible({ timeout: 1000 })
  }).toPass()
  return list
}
