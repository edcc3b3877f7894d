import type { Page } from '@playwright/test'
import { expect } from './client'

/** What belongs to a record is read as it comes into view: scrolls from one list to the next until this one is there. */
export async function showList(page: Page, name: string) {
  const list = page.getByRole('region', { name, exact: true })
  const next = page.locator('.screen-body').getByRole('status', { name: 'Loading' }).first()
  await expect(async () => {
    if (!(await list.isVisible())) await next.scrollIntoViewIfNeeded({ timeout: 1000 })
    await expect(list).toBeVisible({ timeout: 1000 })
  }).toPass()
  return list
}
