import type { Locator, Page } from '@playwright/test'
import { expect, openRecord } from './client'

/** The checklists of a task stand below its form, and show once they have come into sight. */
export const checklistsOf = (page: Page) => page.locator('[data-title="Checklists"]')

/** Opens a task on which somebody works. */
export async function openTask(page: Page) {
  await openRecord(page, 'Tasks', 'brake', /brake.*In Progress/)
  await checklistsOf(page).scrollIntoViewIfNeeded()
}

/** The row may still be sliding away from under the finger, as the one above opens. */
export async function openRow(list: Locator, name: string) {
  const row = list.locator('[aria-expanded]').filter({ hasText: name })
  await expect(async () => {
    if ((await row.getAttribute('aria-expanded')) === 'false') await row.click()
    await expect(row).toHaveAttribute('aria-expanded', 'true', { timeout: 1000 })
  }).toPass()
}

export async function openChecklist(page: Page, name: string) {
  await openRow(checklistsOf(page), name)
  return page.getByRole('list', { name })
}
